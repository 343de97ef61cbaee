/** @type {import('tailwindcss').Config} */
%% if family.isAngular
module.exports = {
%% else
export default {
%% end
%% if family.isAngular
  content: ['./src/**/*.{html,ts}'],
%% elif family.isSvelte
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
