// Tests run without a device, so they keep data in memory.
const stored = new Map<string, string>();

export default {
  getItem: async (key: string) => stored.get(key) ?? null,
  setItem: async (key: string, value: string) => {
    stored.set(key, value);
  },
};
