export function sanitizeFileName(name: string): string {
  const dot = name.includes('.') ? name.lastIndexOf('.') : name.length
  const base = name
    .slice(0, dot)
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/\W+/g, '-')
    .replace(/^-|-$/g, '')
  return (base || 'file') + name.slice(dot).toLowerCase()
}
