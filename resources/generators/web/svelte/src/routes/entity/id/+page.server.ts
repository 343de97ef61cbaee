import type { PageServerLoad } from './$types';

export const load: PageServerLoad = async ({ params }) => ({ id: Number(params.id) });

// A form that stands there before its script runs would lose what is typed into it.
export const ssr = false;
