/** An answer is outside text: whatever else it names as a route, a tap follows nothing. */
export const isAllowedHelpNavigateRoute = (route: string) =>
  route === '/login' || route === '/register' || route.startsWith('/app/');
