import { createReadStream, readFileSync } from 'node:fs'
import { readdir, readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'

import { STATIC_BUCKET } from '../catalogue/static-library.ts'
import { type Answer, Refusal } from '../server/answer.ts'
import type { ServiceRequest } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'

const SCOPE = '@fontsource/'
const { dependencies } = JSON.parse(
  readFileSync(new URL('../../package.json', import.meta.url), 'utf8'),
) as { dependencies: Record<string, string> }

/** The stand-in for the public web-font service, answered from the installed font packages. */
export const FONT_ROUTES: Route[] = [
  { method: 'GET', path: '/web-fonts/css2', answer: stylesheetAnswer },
  {
    method: 'GET',
    path: '/web-fonts/:family/files/:file',
    answer: ({ params }) => fileAnswer(params.family!, params.file!),
  },
  {
    // No package holds this font. A similar one stands in: browsers go by the bytes, not the name.
    method: 'GET',
    path: `/${STATIC_BUCKET}/fonts/komika-axis.ttf`,
    answer: () => fileAnswer('bangers', 'bangers-latin-400-normal.woff2'),
  },
]

function packageFolderOf(family: string): string | undefined {
  if (!Object.hasOwn(dependencies, SCOPE + family)) return undefined
  return dirname(createRequire(import.meta.url).resolve(SCOPE + family))
}

async function stylesheetAnswer({ addresses, query }: ServiceRequest): Promise<Answer> {
  const [name = '', weights = '400'] = (query.get('family') ?? '').split(':wght@')
  const family = name.toLowerCase().replaceAll(' ', '-')
  const folder = packageFolderOf(family)
  if (!folder) throw new Refusal(400, 'UnknownFontFamily')
  const present = await readdir(folder)
  const sheets = await Promise.all(
    [...new Set(weights.split(';'))]
      .filter((weight) => /^\d+$/.test(weight) && present.includes(`${weight}.css`))
      .map((weight) => readFile(join(folder, `${weight}.css`), 'utf8')),
  )
  return {
    status: 200,
    headers: { 'content-type': 'text/css; charset=utf-8' },
    body: sheets.join('\n').replaceAll('url(./', `url(${addresses.storage}/web-fonts/${family}/`),
  }
}

async function fileAnswer(family: string, file: string): Promise<Answer> {
  const folder = packageFolderOf(family)
  // Only names that were found in the package are ever opened.
  if (!folder || !(await readdir(join(folder, 'files'))).includes(file)) {
    throw new Refusal(404, 'NoSuchKey')
  }
  return {
    status: 200,
    headers: {
      'content-type': `font/${file.split('.').at(-1)}`,
      'cache-control': 'public, max-age=86400',
    },
    body: createReadStream(join(folder, 'files', file)),
  }
}
