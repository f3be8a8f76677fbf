/** `.mov` and `.MOV` are two patterns. */
const inAnyCase = (extension: string): string =>
  `*${extension.replaceAll(/[a-z]/g, (letter) => `[${letter}${letter.toUpperCase()}]`)}`

/**
 * The chooser's filters for a file input's `accept`. The desktop's table of types, with lines such as
 * "50:video/mp4:*.mp4", tells the extensions of a type.
 */
export const acceptedFilesOf = (accept: string, typeTable: string): string[] => {
  const entries = accept.toLowerCase().split(/[\s,]+/)
  const extensions = new Set(entries.filter((entry) => entry.startsWith('.')))
  for (const line of typeTable.split('\n')) {
    const [, type = '', pattern = ''] = line.split(':')
    const family = type.replace(/\/.*/, '/*')
    const isAccepted = entries.includes(type) || entries.includes(family)
    if (isAccepted && /^\*\.\w+$/.test(pattern)) extensions.add(pattern.slice(1).toLowerCase())
  }
  if (extensions.size === 0) return []
  const [first = '', second, ...others] = [...extensions].map((name) => name.slice(1).toUpperCase())
  const name = [first, second, others.length > 0 ? '…' : undefined].filter(Boolean).join(', ')
  return [`${name} | ${[...extensions].map(inAnyCase).join(' ')}`, '* | *']
}
