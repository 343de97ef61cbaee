import { sveltekit } from '@sveltejs/kit/vite';
import { defineConfig, loadEnv } from 'vite';

// The manifest has no types of Node.js.
declare const process: { cwd(): string };

export default defineConfig(({ mode }) => {
  const env = loadEnv(mode, process.cwd(), '');
  return {
    plugins: [sveltekit()],
    // SvelteKit tells Svelte 4 from 5 by the source text of a function. Bundled, that text changes and no page renders.
    ssr: { external: ['svelte'] },
    server: {
      %% include shared/server.inc
    },
  };
});
