import {
  createNavigatorFactory,
  type NavigationProp,
  type ParamListBase,
  type RouteProp,
  StackRouter,
  useNavigationBuilder,
} from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { moduleRoutes } from '@/navigation/moduleRoutes';
import type { StackProps } from './createOneScreenNavigator';

/** An open module screen, as the navigation knows it. */
export type OpenedModule = {
  route: RouteProp<ParamListBase>;
  navigation: NavigationProp<ParamListBase>;
};

type NavigatorProps = StackProps & { onChange: (modules: OpenedModule[]) => void };

function Navigator({ onChange, ...props }: NavigatorProps) {
  const { state, descriptors, render } = useNavigationBuilder(StackRouter, props);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the descriptors are new on every render.
  useLayoutEffect(() => {
    onChange(state.routes.map(({ key }) => descriptors[key] as OpenedModule));
  }, [state]);
  return render(null);
}

const Stack = createNavigatorFactory(Navigator)();
const Nothing = () => null;

/**
 * Keeps the stack of open modules, and tells `onChange` about it. Their screens are rendered by the
 * shell, beside the navigation: inside it they would lie 70 components deeper, and React walks up
 * through all of them whenever anything changes.
 */
export const ModuleNavigator = ({ onChange }: Pick<NavigatorProps, 'onChange'>) => (
  <Stack.Navigator initialRouteName="dashboard" onChange={onChange}>
    {moduleRoutes.map(({ key }) => (
      <Stack.Screen key={key} name={key} component={Nothing} />
    ))}
  </Stack.Navigator>
);
