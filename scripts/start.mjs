import { backendProcess, isPortFree } from './backend.mjs';
import { buildBrowserApp } from './browserApp.mjs';
import { installPackages } from './install.mjs';

async function main() {
  const port = Number(process.env.PORT || 3000);
  if (!Number.isInteger(port) || port < 1 || port > 65_535) {
    throw new Error(`PORT must be a number from 1 to 65535, not "${process.env.PORT}".`);
  }
  if (!(await isPortFree(port))) {
    throw new Error(`Port ${port} is taken. Choose another one: PORT=${port + 1} npm start`);
  }
  await installPackages();
  const appFolder = await buildBrowserApp();
  const backend = backendProcess({ port, appFolder, output: 'inherit' });
  process.on('exit', () => backend.kill());
  backend.on('exit', (code) => process.exit(code ?? 1));
}

main().catch((error) => {
  console.error(error.message);
  process.exit(1);
});
