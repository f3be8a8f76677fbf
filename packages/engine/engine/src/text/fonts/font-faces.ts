/*
 * Turns a font source into loaded font faces. The source leads to a single file or to a stylesheet
 * that lists several; every file is downloaded at the same time and built into a face. One failed
 * file rejects the whole family, with an error that names it. The faces are returned without being
 * added to the document.
 */
import type { FontSource } from './font-catalogue.ts'

export type FaceFile = { url: string; descriptors: FontFaceDescriptors }

const FONT_FILE_ADDRESS = /\.(ttf|otf|woff2?)(\?.*)?$/i

/** Built from fetched bytes: the page's security policy refuses faces made from an address. */
export async function fetchFontFaces(source: FontSource): Promise<FontFace[]> {
  const files = await faceFilesOf(source)
  return Promise.all(files.map((file) => fetchFace(source.family, file)))
}

async function faceFilesOf(source: FontSource): Promise<FaceFile[]> {
  if ('url' in source) return [{ url: source.url, descriptors: {} }]
  // A catalogue entry may point straight at a font file, also one with a query, which must not be
  // parsed as a stylesheet.
  if (FONT_FILE_ADDRESS.test(source.cssUrl)) return [{ url: source.cssUrl, descriptors: {} }]
  const subject = `Font stylesheet ${source.family}`
  const files = parseFontStylesheet(await download(subject, source.cssUrl, (body) => body.text()))
  if (files.length === 0) throw new Error(`${subject} contains no faces`)
  return files
}

function parseFontStylesheet(stylesheet: string): FaceFile[] {
  return [...stylesheet.matchAll(/@font-face\s*\{([^}]*)\}/g)].flatMap(([, block = '']) => {
    // Takes the first address of the source list, without its quotes; a block that has none is
    // dropped.
    const url = /src:.*?url\(([^)]+)\)/.exec(block)?.[1]?.replace(/["']/g, '')
    const descriptors = {
      weight: /weight: (\d+)/.exec(block)?.[1],
      style: /style: (\w+)/.exec(block)?.[1],
      unicodeRange: /unicode-range: ([^;]+)/.exec(block)?.[1]?.trim(),
    }
    return url ? [{ url, descriptors }] : []
  })
}

async function fetchFace(family: string, { url, descriptors }: FaceFile): Promise<FontFace> {
  const subject = `Font file ${family}`
  const bytes = await download(subject, url, (body) => body.arrayBuffer())
  try {
    // Loading here makes unreadable bytes fail now, not when the text is drawn.
    return await new FontFace(family, bytes, descriptors).load()
  } catch (cause) {
    throw new Error(`${subject} is not a font the browser reads: ${reasonOf(cause)}`, { cause })
  }
}

async function download<Content>(
  subject: string,
  url: string,
  read: (body: Response) => Promise<Content>,
): Promise<Content> {
  const fail = (cause: unknown): never => {
    throw new Error(`${subject}: ${reasonOf(cause)}`, { cause })
  }
  const response = await fetch(url).catch(fail)
  // A fetch resolves for a 404 as well, so the status needs its own check.
  if (!response.ok) throw new Error(`${subject}: HTTP ${response.status}`)
  // The connection can still break while the body is read.
  return read(response).catch(fail)
}

const reasonOf = (cause: unknown): string =>
  cause instanceof Error ? cause.message : String(cause)
