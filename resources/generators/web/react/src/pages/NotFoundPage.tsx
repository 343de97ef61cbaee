import { useNavigate } from 'react-router-dom';

export function NotFoundPage() {
  const navigate = useNavigate();
  return (
    <div className="flex min-h-screen flex-col items-center justify-center gap-4 bg-gray-50 p-4 text-center">
      <p className="text-9xl font-bold text-gray-200">404</p>
      <h1 className="text-2xl font-semibold">Page Not Found</h1>
      <p className="text-gray-600">Sorry, we couldn't find the page you're looking for.</p>
      <div className="flex gap-4">
        <button onClick={() => navigate(-1)} className="rounded-lg bg-gray-200 px-4 py-2 hover:bg-gray-300">Go Back</button>
        <button onClick={() => navigate('/')} className="rounded-lg bg-blue-600 px-4 py-2 text-white hover:bg-blue-700">Go Home</button>
      </div>
    </div>
  );
}

export default NotFoundPage;
