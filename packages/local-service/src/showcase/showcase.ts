import { readFileSync } from 'node:fs'

import { STATIC_BUCKET, type StaticLibrary } from '../catalogue/static-library.ts'
import type { EditStyleId } from '../drawing/edit-styles.ts'
import type { Footage } from '../drawing/footage.ts'
import { fittedScriptOf, scriptOf, type WrittenShot } from '../drawing/script.ts'
import { Refusal } from '../server/answer.ts'
import type { Route } from '../server/route-table.ts'
import { objectAnswer, type Storage } from '../storage/storage.ts'

type Post = WrittenShot & { headline: string }
type Entry = [path: string, footage: Footage]

const CONTENT = JSON.parse(
  readFileSync(new URL('../../content/showcase.json', import.meta.url), 'utf8'),
) as { demos: Record<string, Post[]>; styles: Record<string, Post & { seconds: number }> }

const DEMO_FOLDER = '/demos_v2/light'
const STYLE_FOLDER = '/assistant/edit-styles'
const UPRIGHT = { width: 540, height: 960, isSilent: true }
const STYLE_SAMPLE = { width: 270, height: 480, isSilent: true }
const THUMBNAIL = { width: 640, height: 360 }
const POSTER_MS = 1_000

const withPoster = (path: string, footage: Footage): Entry[] => [
  [`${path}.mp4`, footage],
  [`${path}.jpg`, { ...footage, atMs: POSTER_MS }],
]

function demoEntriesOf([id, posts]: [string, Post[]]): Entry[] {
  const clips = posts.flatMap(({ headline, ...shot }, index) =>
    withPoster(`${DEMO_FOLDER}/${id}-${index + 1}`, {
      ...UPRIGHT,
      script: scriptOf([shot]),
      edit: { style: 'clip', headline },
    }),
  )
  const source = { ...THUMBNAIL, script: clips[0]![1].script, atMs: POSTER_MS }
  return [[`${DEMO_FOLDER}/${id}-source.jpg`, source], ...clips]
}

function styleEntriesOf([style, { headline, seconds, ...shot }]: [
  string,
  Post & { seconds: number },
]): Entry[] {
  const script = fittedScriptOf(scriptOf([shot]), seconds * 1_000)
  const edit = { style: style as EditStyleId, headline }
  return [
    ...withPoster(`${STYLE_FOLDER}/talking-head-v2/${style}`, { ...STYLE_SAMPLE, script, edit }),
    ...withPoster(`${STYLE_FOLDER}/showcase-v2/${style}/edit`, { ...UPRIGHT, script, edit }),
    [`${STYLE_FOLDER}/showcase-v2/${style}/take.mp4`, { ...UPRIGHT, script }],
    // The page shows this one in a wide card.
    [`${STYLE_FOLDER}/showcase-v2/${style}/take.jpg`, { ...THUMBNAIL, script, atMs: POSTER_MS }],
  ]
}

const SHOWCASE = new Map([
  ...Object.entries(CONTENT.demos).flatMap(demoEntriesOf),
  ...Object.entries(CONTENT.styles).flatMap(styleEntriesOf),
])

/** The demos and the samples of the edit styles, where the page expects its content network. */
export function createShowcaseRoutes(library: StaticLibrary, storage: Storage): Route[] {
  const answer: Route['answer'] = async (request) => {
    const footage = SHOWCASE.get(request.path)
    if (!footage) throw new Refusal(404, 'NoSuchKey')
    const type = footage.atMs === undefined ? 'video/mp4' : 'image/jpeg'
    library.describe(request.path.slice(1), type, footage)
    const object = (await storage.ready(STATIC_BUCKET + request.path))!
    return objectAnswer(object, storage.fileOf(object), request)
  }
  return [DEMO_FOLDER, STYLE_FOLDER].map((folder) => ({
    method: 'GET',
    path: `${folder}/*path`,
    answer,
  }))
}
