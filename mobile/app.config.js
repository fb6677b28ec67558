// What differs from one installation to the next; everything else is in app.json.
const { API_BASE_URL, PUBLIC_ADMIN_ORIGIN, GOOGLE_SERVICES_FILE } = process.env;

module.exports = ({ config }) => ({
  ...config,
  android: {
    ...config.android,
    ...(GOOGLE_SERVICES_FILE ? { googleServicesFile: GOOGLE_SERVICES_FILE } : {}),
  },
  plugins: [
    ...config.plugins,
    [
      'expo-build-properties',
      { android: { usesCleartextTraffic: API_BASE_URL?.startsWith('http://') ?? false } },
    ],
  ],
  extra: { apiBaseUrl: API_BASE_URL, publicAdminOrigin: PUBLIC_ADMIN_ORIGIN },
});
