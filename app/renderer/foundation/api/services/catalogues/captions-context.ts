/*
 * Gathers the caption calls behind one object: transcript work is delegated to the transcripts
 * context, public caption styles come page by page from the catalogue, and a transcript's words
 * are read from a URL. The cursor map comes from the caller and is passed on to the page reader.
 */
import { publicCaptionStyleOf } from '@kavrix/service-records'

import type { ApiTransport } from '../../api-transport.ts'
import { type CursorMap, pagedResultOf } from '../paging.ts'
import { createTranscriptsContext } from '../transcripts-context.ts'
import { createCatalogContext, readCatalogPage } from './catalog-context.ts'

const FORMATS = { HORIZONTAL: '16:9', VERTICAL: '9:16' } as const

export type TranscriptWord = { text: string; start: number; end: number }

export type CaptionStylesQuery = {
  page?: number
  limit?: number
  aspectRatio?: keyof typeof FORMATS
}

export type CaptionsContext = ReturnType<typeof createCaptionsContext>

export function createCaptionsContext(api: ApiTransport, cursors: CursorMap) {
  const catalog = createCatalogContext(api)
  const transcripts = createTranscriptsContext(api)
  return {
    getProjectTranscripts: transcripts.listForProject,
    getMediaTranscript: transcripts.get,
    requestMediaTranscript: transcripts.request,
    waitForMediaTranscript: transcripts.waitUntilTranscribed,
    getSubtitlesForMedia: transcripts.subtitlesOf,
    generateSubtitlesFromMedia: transcripts.generate,

    async getPublicCaptionStyles({ page = 0, limit = 50, aspectRatio }: CaptionStylesQuery = {}) {
      // "VERTICAL" gives format "9:16", and no aspect ratio leaves the format undefined. The query
      // also becomes part of the cursor key, so listings with different formats or limits are kept
      // apart.
      const query = { format: aspectRatio && FORMATS[aspectRatio], limit }
      const { items, nextCursor } = await readCatalogPage(
        { catalog, cursors },
        'caption-style',
        query,
        page,
      )
      return pagedResultOf(items.map(publicCaptionStyleOf), { page, limit, nextCursor })
    },

    async getTranscriptWords(url: string): Promise<TranscriptWord[]> {
      const answer = await fetch(url)
      // fetch resolves on statuses such as 404 too, so without this test an error body would be
      // read as a transcript.
      if (!answer.ok) throw new Error(`Transcript fetch failed with status ${answer.status}`)
      const transcript: { words?: TranscriptWord[] } | null = await answer.json()
      // A null body, or one without words, counts as an empty transcript.
      return transcript?.words ?? []
    },
  }
}
