import { readFileSync } from 'node:fs'

import type { StaticLibrary } from '../catalogue/static-library.ts'
import { mediaAnswerOf } from '../media/media-record.ts'
import type { DrawnMedia } from '../samples/drawn-media.ts'
import type { Addresses } from '../server/addresses.ts'
import { json, Refusal } from '../server/answer.ts'
import { optionalTextIn, textIn } from '../server/fields.ts'
import { matchesSearch } from '../server/paging.ts'
import { readFields } from '../server/request.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { Scene } from '../storage/scene.ts'
import type { Storage } from '../storage/storage.ts'

type StockType = 'IMAGE' | 'VIDEO' | 'GIF'
type StockSubject = { id: string; title: string; colors: string[]; author: string }

type StockForm = {
  provider: 'PEXELS' | 'GIPHY'
  contentType: string
  extension: string
  size: Pick<Scene, 'width' | 'height' | 'seconds' | 'isGif'>
}

const SUBJECTS = JSON.parse(
  readFileSync(new URL('../../content/stock.json', import.meta.url), 'utf8'),
) as StockSubject[]
const FORMS: Record<StockType, StockForm> = {
  IMAGE: {
    provider: 'PEXELS',
    contentType: 'image/jpeg',
    extension: 'jpg',
    size: { width: 1600, height: 1066 },
  },
  VIDEO: {
    provider: 'PEXELS',
    contentType: 'video/mp4',
    extension: 'mp4',
    size: { width: 1280, height: 720, seconds: 12 },
  },
  GIF: {
    provider: 'GIPHY',
    contentType: 'image/gif',
    extension: 'gif',
    size: { width: 320, height: 320, seconds: 2, isGif: true },
  },
}
const PREVIEW_WIDTH = 400

type Collaborators = { library: StaticLibrary; drawn: DrawnMedia; storage: Storage }

export function createStockRoutes({ library, drawn, storage }: Collaborators): UserRoute[] {
  const assetOf = (subject: StockSubject, type: StockType, addresses: Addresses) => {
    const { id, title, colors, author } = subject
    const { provider, contentType, extension, size } = FORMS[type]
    const [file, preview] = [`stock/${id}.${extension}`, `stock/${id}-${type}-preview.jpg`]
    const height = Math.round((PREVIEW_WIDTH * size.height) / size.width / 2) * 2
    library.describe(file, contentType, { title, colors, ...size })
    library.describe(preview, 'image/jpeg', { title, colors, width: PREVIEW_WIDTH, height })
    return {
      id,
      provider,
      type,
      title,
      previewUrl: library.urlOf(addresses, preview),
      url: library.urlOf(addresses, file),
      width: size.width,
      height: size.height,
      durationMs: type === 'VIDEO' ? size.seconds! * 1_000 : null,
      author: { name: author, url: null },
      pageUrl: null,
    }
  }

  const searchRoute = (path: string, type: StockType): UserRoute =>
    userRoute('GET', path, ({ query, addresses }) => {
      const page = Math.max(1, Number(query.get('page')) || 1)
      const limit = Math.min(Math.max(1, Number(query.get('limit')) || 20), 80)
      const isMatch = ({ title }: StockSubject) => matchesSearch(title, query.get('query'))
      // So few pictures fit few searches: what fits comes first, the others fill up.
      const found = SUBJECTS.toSorted((a, b) => Number(isMatch(b)) - Number(isMatch(a)))
      const shown = found.slice((page - 1) * limit, page * limit)
      return json({
        assets: shown.map((subject) => assetOf(subject, type, addresses)),
        nextPage: page * limit < found.length ? page + 1 : null,
      })
    })

  return [
    searchRoute('stock/images', 'IMAGE'),
    searchRoute('stock/videos', 'VIDEO'),
    searchRoute('stock/gifs', 'GIF'),
    userRoute('POST', 'stock/imports', async (request) => {
      const fields = await readFields(request)
      const form = Object.entries(FORMS).find(([type]) => type === fields.type)?.[1]
      if (!form) throw new Refusal(400, 'StockAssetNotImportableException')
      const assetId = textIn(fields, 'assetId')
      const subject = SUBJECTS.find(({ id }) => id === assetId)
      if (!subject) throw new Refusal(404, 'StockAssetNotFoundException')
      const projectId = optionalTextIn(fields, 'projectId')
      const { title, colors } = subject
      const media = drawn.add(
        {
          userId: request.userId,
          fileName: `${subject.id}.${form.extension}`,
          contentType: form.contentType,
          sizeBytes: 0,
          projectIds: projectId ? [projectId] : [],
        },
        { title, colors, ...form.size },
      )
      return json(mediaAnswerOf(media, storage, request.addresses))
    }),
  ]
}
