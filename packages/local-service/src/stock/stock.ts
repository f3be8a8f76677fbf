import { readFileSync } from 'node:fs'

import type { Artwork, Motif } from '../artwork/artwork.ts'
import type { StaticLibrary } from '../catalogue/static-library.ts'
import { LOOP_SECONDS } from '../drawing/shapes.ts'
import { mediaAnswerOf } from '../media/media-record.ts'
import type { DrawnMedia } from '../samples/drawn-media.ts'
import type { Addresses } from '../server/addresses.ts'
import { json, Refusal } from '../server/answer.ts'
import { optionalTextIn, textIn } from '../server/fields.ts'
import { matchesSearch } from '../server/paging.ts'
import { readFields } from '../server/request.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'

const SHAPES = { wide: [16, 9], photo: [3, 2], square: [1, 1], upright: [3, 4], tall: [9, 16] }

type StockSubject = {
  motif: Motif
  title: string
  keywords: string
  shape: keyof typeof SHAPES
  author: string
}

const SUBJECTS = JSON.parse(
  readFileSync(new URL('../../content/stock.json', import.meta.url), 'utf8'),
) as StockSubject[]

const FORMS = {
  IMAGE: { provider: 'PEXELS', contentType: 'image/jpeg', side: 1920, file: { form: 'jpg' } },
  VIDEO: {
    provider: 'PEXELS',
    contentType: 'video/mp4',
    side: 1280,
    file: { form: 'mp4', seconds: 3 * LOOP_SECONDS },
  },
  GIF: {
    provider: 'GIPHY',
    contentType: 'image/gif',
    side: 480,
    file: { form: 'gif', seconds: LOOP_SECONDS },
  },
} as const
const PREVIEW_SIDE = 400

type StockType = keyof typeof FORMS

function pictureOf({ motif, shape }: StockSubject, longerSide: number) {
  const sides = SHAPES[shape]
  const [width, height] = sides.map(
    (side) => Math.round((longerSide * side) / Math.max(...sides) / 2) * 2,
  )
  return { motif, width: width!, height: height! }
}

const artworkOf = (subject: StockSubject, type: StockType): Artwork => ({
  ...pictureOf(subject, FORMS[type].side),
  ...FORMS[type].file,
})

type Collaborators = { library: StaticLibrary; drawn: DrawnMedia; storage: Storage }

export function createStockRoutes({ library, drawn, storage }: Collaborators): UserRoute[] {
  const assetOf = (subject: StockSubject, type: StockType, addresses: Addresses) => {
    const { motif, title, author } = subject
    const { provider, contentType } = FORMS[type]
    const artwork = artworkOf(subject, type)
    const [file, preview] = [`stock/${motif}.${artwork.form}`, `stock/${motif}-preview.jpg`]
    library.describe(file, contentType, artwork)
    library.describe(preview, 'image/jpeg', { ...pictureOf(subject, PREVIEW_SIDE), form: 'jpg' })
    return {
      id: `${motif}-${artwork.form}`,
      provider,
      type,
      title,
      previewUrl: library.urlOf(addresses, preview),
      url: library.urlOf(addresses, file),
      width: artwork.width,
      height: artwork.height,
      durationMs: artwork.form === 'mp4' ? artwork.seconds * 1_000 : null,
      author: { name: author, url: null },
      pageUrl: null,
    }
  }

  const searchRoute = (path: string, type: StockType): UserRoute =>
    userRoute('GET', path, ({ query, addresses }) => {
      const page = Math.max(0, Number(query.get('page')) || 0)
      const limit = Math.min(Math.max(1, Number(query.get('limit')) || 20), 80)
      const words = (query.get('query') ?? '').split(/\s+/)
      const found = SUBJECTS.filter(({ title, keywords }) =>
        words.every((word) => matchesSearch(`${title} ${keywords}`, word)),
      )
      const shown = found.slice(page * limit, (page + 1) * limit)
      return json({
        assets: shown.map((subject) => assetOf(subject, type, addresses)),
        nextPage: (page + 1) * limit < found.length ? page + 1 : null,
      })
    })

  return [
    searchRoute('stock/images', 'IMAGE'),
    searchRoute('stock/videos', 'VIDEO'),
    searchRoute('stock/gifs', 'GIF'),
    userRoute('POST', 'stock/imports', async (request) => {
      const fields = await readFields(request)
      const type = (Object.keys(FORMS) as StockType[]).find((known) => known === fields.type)
      if (!type) throw new Refusal(400, 'StockAssetNotImportableException')
      const { contentType, file } = FORMS[type]
      const assetId = textIn(fields, 'assetId')
      const subject = SUBJECTS.find(({ motif }) => `${motif}-${file.form}` === assetId)
      if (!subject) throw new Refusal(404, 'StockAssetNotFoundException')
      const projectId = optionalTextIn(fields, 'projectId')
      const media = drawn.add(
        {
          userId: request.userId,
          fileName: `${subject.motif}.${file.form}`,
          contentType,
          sizeBytes: 0,
          projectIds: projectId ? [projectId] : [],
        },
        { title: subject.title, ...artworkOf(subject, type) },
      )
      return json(mediaAnswerOf(media, storage, request.addresses))
    }),
  ]
}
