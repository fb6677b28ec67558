import { injectInParts } from './injectInParts';

test('a long script arrives whole, in short parts', () => {
  const script = `show("${'я\\"\n'.repeat(300_000)}");`;
  const parts: string[] = [];
  injectInParts(script, (part) => parts.push(part));
  expect(Math.max(...parts.map(({ length }) => length))).toBeLessThan(script.length);

  const append = jest.fn();
  const page = { document: { head: { append }, createElement: () => ({}) } };
  new Function('window', `with (window) { ${parts.join('\n')} }`)(page);
  expect(append.mock.lastCall[0].textContent === script).toBe(true);
});
