/** The window's root. */
export function App() {
  return <main className="page" />
}
