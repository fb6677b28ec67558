const { createHash } = require('node:crypto');
const { join } = require('node:path');
const { getConfig } = require('expo/config');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// A browser bundle contains the app's configuration, which the bundler's cache knows nothing of:
// without this a changed backend URL would not reach the bundle.
const { _internal, ...appConfig } = getConfig(__dirname).exp;
config.cacheVersion = createHash('sha1').update(JSON.stringify(appConfig)).digest('hex');

// The icon package's factory is replaced with ours, which renders each icon as one path.
const createIcon = join(__dirname, 'src', 'icons', 'createIcon');
config.resolver.resolveRequest = (context, name, platform) => {
  const isTheirs = name === '../createLucideIcon.mjs';
  return context.resolveRequest(context, isTheirs ? createIcon : name, platform);
};

// A module is evaluated when one of its exports is first used, as in a plain React Native app.
// Otherwise the start evaluates every file behind a package's index, and a screen all its modals.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: true },
});

module.exports = config;
