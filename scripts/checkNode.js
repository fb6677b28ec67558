// Written for any Node.js, so that an old one says what is wrong instead of failing at new syntax.
var needed = [20, 19, 4];
var found = process.versions.node.split('.').map(Number);
var isOld =
  found[0] < needed[0] ||
  (found[0] === needed[0] &&
    (found[1] < needed[1] || (found[1] === needed[1] && found[2] < needed[2])));
if (isOld) {
  console.error(
    'This needs Node.js %s or newer; found %s.',
    needed.join('.'),
    process.versions.node,
  );
  process.exit(1);
}
