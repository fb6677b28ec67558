// Adds SendOnce.java to the Android project that Expo generates.
const { cpSync } = require('node:fs');
const { join } = require('node:path');
const { withDangerousMod, withMainApplication } = require('expo/config-plugins');

const LOADED = 'loadReactNative(this)';
const INSTALL = 'app.tavrix.network.SendOnce.install()';

const withSource = (config) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const { platformProjectRoot } = project.modRequest;
      const sources = join(platformProjectRoot, 'app/src/main/java/app/tavrix/network');
      cpSync(join(__dirname, 'SendOnce.java'), join(sources, 'SendOnce.java'));
      return project;
    },
  ]);

const withInstall = (config) =>
  withMainApplication(config, (project) => {
    const { contents } = project.modResults;
    if (!contents.includes(INSTALL)) {
      project.modResults.contents = contents.replace(LOADED, `${LOADED}\n    ${INSTALL}`);
    }
    return project;
  });

module.exports = (config) => withInstall(withSource(config));
