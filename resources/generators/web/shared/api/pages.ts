/** A page of a list, with the newest records first. */
export interface Page<Item> {
  records: Item[];
  /** The number of this page, starting with 1. */
  number: number;
  /** The number of pages. */
  count: number;
  /** The number of records on all pages. */
  total: number;
  /** The position in the list, such as "51–100 of 1,234". */
  range: string;
}

/** Loads a page of a list. Older servers ignore the query and return all records, without a total. */
export async function readPage<Item>(
  read: (query: string) => Promise<{ data: Item[]; total?: number }>,
  number: number,
  size = 50,
): Promise<Page<Item>> {
  %% include readPage.inc
}
