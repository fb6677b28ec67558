import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { run } from '../../scripts/processes.mjs';
import { ROOT } from '../../scripts/root.mjs';

/**
 * What the same tools and libraries take without our app: two screens, a field, a list of plain rows
 * and a modal. Its figures tell what this machine can do at this moment.
 */
const APP = `
import { NavigationContainer, useNavigation } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { registerRootComponent } from 'expo';
import { useState } from 'react';
import { FlatList, Modal, Pressable, Text, TextInput, View } from 'react-native';

const Stack = createNativeStackNavigator();
const client = new QueryClient();
const numbers = Array.from({ length: 2000 }, (_, index) => index + 1);

function Home() {
  const navigation = useNavigation();
  const [isPressed, setPressed] = useState(false);
  const [text, setText] = useState('');
  return (
    <View>
      <Text>Home</Text>
      <Pressable onPress={() => setPressed(true)}><Text>{isPressed ? 'Pressed' : 'Press'}</Text></Pressable>
      <TextInput placeholder="Field" value={text} onChangeText={setText} />
      <Pressable onPress={() => navigation.push('Rows')}><Text>Rows</Text></Pressable>
    </View>
  );
}

function Rows() {
  const navigation = useNavigation();
  const [opened, setOpened] = useState(0);
  return (
    <>
      <Pressable onPress={() => navigation.popToTop()}><Text>Back</Text></Pressable>
      <FlatList
        data={numbers}
        keyExtractor={String}
        renderItem={({ item }) => (
          <Pressable style={{ height: 64 }} onPress={() => setOpened(item)}><Text>{"Row " + item}</Text></Pressable>
        )}
      />
      <Modal visible={opened > 0} onRequestClose={() => setOpened(0)}><Text>{"Opened " + opened}</Text></Modal>
    </>
  );
}

registerRootComponent(() => (
  <QueryClientProvider client={client}>
    <NavigationContainer>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Home" component={Home} />
        <Stack.Screen name="Rows" component={Rows} />
      </Stack.Navigator>
    </NavigationContainer>
  </QueryClientProvider>
));
`;

const appJson = {
  expo: {
    name: 'Empty',
    slug: 'empty',
    platforms: ['web', 'android'],
    experiments: { reactCompiler: true },
    web: { bundler: 'metro', output: 'single' },
  },
};

const FILES = {
  'package.json': JSON.stringify({ name: 'empty', version: '1.0.0', main: 'index.js' }),
  'app.json': JSON.stringify(appJson),
  'index.js': APP,
};

/** Writes and builds it below the repository, where it finds the same packages. */
export async function buildEmptyApp(platform: 'web' | 'android', flags: string[] = []) {
  const packages = readFileSync(join(ROOT, 'package-lock.json'));
  const version = createHash('sha1')
    .update(JSON.stringify([FILES, flags]))
    .update(packages);
  const folder = join(ROOT, '.cache', `empty-${platform}`, version.digest('hex').slice(0, 16));
  const built = join(folder, 'dist');
  if (existsSync(built)) return built;
  rmSync(join(folder, '..'), { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  for (const [name, text] of Object.entries(FILES)) writeFileSync(join(folder, name), text);
  const expo = join(ROOT, 'node_modules', '.bin', 'expo');
  const { ok, output } = await run([expo, 'export', '--platform', platform, ...flags], {
    cwd: folder,
  });
  if (ok) return built;
  rmSync(folder, { recursive: true, force: true });
  throw new Error(`The empty app could not be built.\n${output}`);
}
