%% if family.isAngular
module.exports = {
%% else
export default {
%% end
  plugins: {
    tailwindcss: {},
    autoprefixer: {},
  },
};
