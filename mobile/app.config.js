// What differs from one installation to the next; everything else is in app.json.
const { API_BASE_URL, PUBLIC_ADMIN_ORIGIN, GOOGLE_SERVICES_FILE } = process.env;

// The links in the backend's e-mails and in invitations.
const LINK_PATHS = ['/register', '/reset-password', '/verify-email'];

/** Lets Android hand the web app's links to this app. It does that for https only. */
function webLinks() {
  if (!API_BASE_URL?.startsWith('https://')) return {};
  const { hostname, pathname } = new URL(API_BASE_URL.replace(/\/api\/?$/, ''));
  const folder = pathname.replace(/\/$/, '');
  const data = LINK_PATHS.map((path) => ({ scheme: 'https', host: hostname, path: folder + path }));
  const category = ['BROWSABLE', 'DEFAULT'];
  return { intentFilters: [{ action: 'VIEW', autoVerify: true, category, data }] };
}

module.exports = ({ config }) => ({
  ...config,
  android: {
    ...config.android,
    ...webLinks(),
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
