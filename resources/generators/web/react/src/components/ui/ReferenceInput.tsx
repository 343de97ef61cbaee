import { useMemo, useState } from 'react';
import { choicesOf, type Names } from '@/api/names';

interface Props {
  id: string;
  names?: Names;
  /** The path of the page that lists these records. */
  page?: string;
  /** The ids of the selected records. Unless `isList` is true, there's at most one. */
  value?: number[];
  onChange: (ids: number[]) => void;
  isList?: boolean;
  /** Shows the selected records without letting people change them, because the reference is stored in the other records. */
  isReadOnly?: boolean;
  /** The query string for creating a related record, such as "repair=5". Empty until this record has been saved. */
  owner?: string;
}

const box = 'w-full rounded-lg border border-gray-300 bg-white px-3 py-2 focus:outline-none focus:ring-2 focus:ring-blue-500';
const none: number[] = [];

/** Lets people choose records by name. */
export default function ReferenceInput({ id, names, page, value = none, onChange, isList, isReadOnly, owner }: Props) {
  const [text, setText] = useState('');
  const choices = useMemo(
    () => choicesOf(names, text, value).filter(([key]) => !isReadOnly || value.includes(key)),
    [names, text, value, isReadOnly],
  );

  // Open a new tab, so that the text in this form isn't lost.
  const link = (text: string) => (
    <a href={owner ? `${page}/new?${owner}` : `${page}/new`} target="_blank" className="text-blue-600 hover:underline">{text}</a>
  );

  if (page && !value.length && (isReadOnly || names?.size === 0)) {
    return <p id={id}>None yet. {isReadOnly && !owner ? 'They can be added once this is saved.' : link('Add the first one')}</p>;
  }

  return (
    <div className="space-y-1">
      {!isReadOnly && (names?.size ?? 0) > 20 && (
        <input
          type="search"
          aria-label="Search"
          placeholder="Search"
          className={box}
          value={text}
          onChange={({ target }) => setText(target.value)}
          onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
        />
      )}
      {isList ? (
        <div id={id} className={`max-h-48 overflow-y-auto ${box}`}>
          {choices.map(([key, name]) => (
            <label key={key} className="flex items-center gap-2 py-1 [overflow-wrap:anywhere]">
              <input
                type="checkbox"
                disabled={isReadOnly}
                checked={value.includes(key)}
                onChange={({ target }) => onChange(target.checked ? [...value, key] : value.filter((chosen) => chosen !== key))}
              />
              {name}
            </label>
          ))}
        </div>
      ) : (
        <select id={id} className={box} value={value[0] ?? ''} onChange={({ target }) => onChange(target.value ? [Number(target.value)] : [])}>
          <option value="">{text ? `${choices.length} found` : 'Choose'}</option>
          {choices.map(([key, name]) => <option key={key} value={key}>{name}</option>)}
        </select>
      )}
      {owner && link('Add another one')}
    </div>
  );
}
