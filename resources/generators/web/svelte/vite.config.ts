import { sveltekit } from '@sveltejs/kit/vite';
import { defineConfig, loadEnv } from 'vite';

// The type definitions for Node.js aren't installed.
declare const process: { cwd(): string };

export default defineConfig(({ mode }) => {
  const env = loadEnv(mode, process.cwd(), '');
  return {
    plugins: [sveltekit()],
    // SvelteKit looks at the source code of a function to detect the version of Svelte, and bundling would change that code.
    ssr: { external: ['svelte'] },
    server: {
      %% include shared/server.inc
    },
  };
});
