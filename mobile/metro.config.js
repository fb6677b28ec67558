const { createHash } = require('node:crypto');
const { getConfig } = require('expo/config');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// A browser bundle contains the app's configuration, which the bundler's cache knows nothing of:
// without this a changed backend address would stay the old one.
const { _internal, ...appConfig } = getConfig(__dirname).exp;
config.cacheVersion = createHash('sha1').update(JSON.stringify(appConfig)).digest('hex');

module.exports = config;
