import type { ReactNode } from 'react';

export interface Column<T> {
  key: keyof T | string;
  header: string;
  render?: (item: T) => ReactNode;
  className?: string;
}

export interface TableProps<T> {
  data: T[];
  columns: Column<T>[];
  keyExtractor: (item: T) => string | number;
  onRowClick?: (item: T) => void;
  emptyMessage?: string;
  loading?: boolean;
}

export function Table<T>({ data, columns, keyExtractor, onRowClick, emptyMessage = 'No data available', loading }: TableProps<T>) {
  if (loading) return <div className="mx-auto my-8 h-8 w-8 animate-spin rounded-full border-b-2 border-blue-600" />;
  if (data.length === 0) return <p className="py-8 text-center text-gray-500">{emptyMessage}</p>;
  return (
    <div className="overflow-x-auto">
      <table className="min-w-full text-left text-sm">
        <thead className="bg-gray-50">
          <tr>
            {columns.map(({ key, header, className = '' }) => (
              <th key={String(key)} className={`px-4 py-3 text-xs font-medium uppercase tracking-wider text-gray-500 ${className}`}>{header}</th>
            ))}
          </tr>
        </thead>
        <tbody className="divide-y">
          {data.map((item) => (
            <tr key={keyExtractor(item)} onClick={() => onRowClick?.(item)} className={onRowClick && 'cursor-pointer hover:bg-gray-50'}>
              {columns.map(({ key, render }) => (
                <td key={String(key)} className="px-4 py-3">{render ? render(item) : String(item[key as keyof T] ?? '')}</td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

export default Table;
