import type { PageServerLoad } from './$types';

export const load: PageServerLoad = async ({ params }) => ({ id: Number(params.id) });

// If the server rendered the form, anything typed before hydration would be lost.
export const ssr = false;
