import { isAllowedHelpNavigateRoute } from './isAllowedHelpNavigateRoute';

test.each([
  ['/app/tasks?highlight=1', true],
  ['/login', true],
  ['/register', true],
  ['/login/../admin', false],
  ['/application', false],
  ['https://example.com/app/', false],
  // Behind the web app's address it would be another host.
  ['.example.com/app/', false],
  ['', false],
])('the route %j of an answer may be followed: %p', (route, isAllowed) => {
  expect(isAllowedHelpNavigateRoute(route)).toBe(isAllowed);
});
