/** @type {import('tailwindcss').Config} */
export default {
%% if family.isSvelte
  content: ['./src/**/*.{html,js,svelte,ts}'],
%% elif family.isVue
  content: ['./index.html', './src/**/*.{vue,js,ts,jsx,tsx}'],
%% else
  content: ['./index.html', './src/**/*.{js,ts,jsx,tsx}'],
%% end
  theme: {
    extend: {
      colors: {
        %% include palette.inc
      },
    },
  },
  plugins: [],
};
