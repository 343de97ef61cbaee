// The tests run without a device. They begin with an empty storage
const stored = new Map<string, string>();

export default {
  getItem: async (key: string) => stored.get(key) ?? null,
  setItem: async (key: string, value: string) => {
    stored.set(key, value);
  },
};
