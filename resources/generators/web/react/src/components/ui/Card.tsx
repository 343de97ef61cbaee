import type { ReactNode } from 'react';

interface Props {
  children: ReactNode;
  className?: string;
}

export const Card = ({ children, className = '' }: Props) => <div className={`overflow-hidden rounded-lg bg-white shadow-md ${className}`}>{children}</div>;
export const CardHeader = ({ children, className = '' }: Props) => <div className={`border-b border-gray-200 px-6 py-4 ${className}`}>{children}</div>;
export const CardBody = ({ children, className = '' }: Props) => <div className={`px-6 py-4 ${className}`}>{children}</div>;
export const CardFooter = ({ children, className = '' }: Props) => <div className={`border-t border-gray-200 bg-gray-50 px-6 py-4 ${className}`}>{children}</div>;

export default Card;
