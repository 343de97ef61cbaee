import type { PageServerLoad } from './$types';

export const load: PageServerLoad = async () => ({});

// A form that stands there before its script runs would lose what is typed into it.
export const ssr = false;
