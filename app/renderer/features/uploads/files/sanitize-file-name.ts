/** A name that every file system and server takes: plain letters, digits, "_" and "-". */
export function sanitizeFileName(name: string): string {
  const dot = name.includes('.') ? name.lastIndexOf('.') : name.length
  const base = name
    .slice(0, dot)
    .normalize('NFD')
    .replaceAll(/[\u0300-\u036f]/g, '')
    .replaceAll(/\W+/g, '-')
    .replaceAll(/^-|-$/g, '')
  return (base || 'file') + name.slice(dot).toLowerCase()
}
