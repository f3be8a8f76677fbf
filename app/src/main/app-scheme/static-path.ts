import { extname, join, posix, resolve, sep } from 'node:path'

export type StaticTarget = {
  filePath: string
  /** Documents carry the content security policy. */
  isDocument: boolean
}

const START_DOCUMENT = 'index.html'

const decoded = (path: string): string | undefined => {
  try {
    return decodeURIComponent(path)
  } catch {
    return undefined
  }
}

export const resolveStaticTarget = (
  rendererFolder: string,
  urlPath: string,
): StaticTarget | undefined => {
  const path = decoded(urlPath)
  if (path === undefined || path.includes('\0') || path.includes('\\')) return undefined
  if (path.split('/').includes('..')) return undefined

  const root = resolve(rendererFolder)
  const normalised = posix.normalize(`/${path}`)
  const extension = extname(normalised.slice(normalised.lastIndexOf('/') + 1))
  // Every path without an extension is a route of the page, which its own router resolves.
  if (extension === '') return { filePath: join(root, START_DOCUMENT), isDocument: true }

  const filePath = join(root, normalised)
  if (!filePath.startsWith(root + sep)) return undefined
  return { filePath, isDocument: extension === '.html' }
}
