/**
 * Loads a page of a list, with the newest records first. Older servers ignore the query and return all records, without a
 * total. The result also has the `number` of the page, the `count` of pages, and the `range`, such as "51–100 of 1,234".
 */
export async function readPage(read, number, size = 50) {
  %% include shared/api/readPage.inc
}
