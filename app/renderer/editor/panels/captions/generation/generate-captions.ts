/*
 * Turns sources into captions: it finds or generates each transcript, fetches its words and adds
 * them to the project through the host. Sources run side by side, and their clips are marked in
 * the shared store meanwhile.
 */
import type { CaptionsContext } from '../../../../foundation/api/index.ts'
import {
  addCaptionTranscript,
  captionGenerationStore,
  type CaptionSource,
  type ScaledCaptionStyle,
} from '../../../captions/index.ts'
import { completedSubtitles, fetchCaptionWords } from '../../../captions/transcripts/index.ts'
import { editOf, type EditorHost } from '../../../host/index.ts'

type Generation = {
  host: Pick<EditorHost, 'storageProjectId' | 'apply'>
  /** A new one each time: a context lists a project's transcripts only once. */
  captions: CaptionsContext
  style: ScaledCaptionStyle
  fallbackLocale: string
}

/** Captions all sources at once, each in an edit of its own. Gives what went wrong. */
export async function generateCaptions(
  sources: readonly CaptionSource[],
  generation: Generation,
): Promise<unknown[]> {
  // Waits for every source even when one rejects, so no failure cuts the others short.
  const outcomes = await Promise.allSettled(
    sources.map(async (source) => {
      captionGenerationStore.setGenerating(source.clipIds, true)
      try {
        await captionSource(source, generation)
      } finally {
        captionGenerationStore.setGenerating(source.clipIds, false)
      }
    }),
  )
  return outcomes.flatMap((outcome) => (outcome.status === 'rejected' ? [outcome.reason] : []))
}

async function captionSource(
  { hash, assetId, clipIds }: CaptionSource,
  { host, captions, style, fallbackLocale }: Generation,
): Promise<void> {
  const subtitles = await subtitlesOf(captions, host.storageProjectId, hash)
  // A source without a finished transcript, or with no words, ends quietly and is not reported as
  // a failure.
  if (!subtitles) return
  const words = await fetchCaptionWords(subtitles.url)
  if (words.length === 0) return
  const transcript = {
    assetId,
    words,
    locale: subtitles.language ?? fallbackLocale,
    clipIds,
    style,
  }
  // The edit works on the project it is handed, so sources finishing at different times build on
  // each other's captions.
  host.apply(editOf((project) => addCaptionTranscript(project, transcript)))
}

async function subtitlesOf(captions: CaptionsContext, projectId: string, hash: string) {
  const known = await completedSubtitles(captions, projectId, hash)
  if (known) return known
  const { status, value: mediaId } = await captions.generateSubtitlesFromMedia(projectId, hash)
  // Other statuses skip the wait and go straight to the second lookup.
  if (status === 'PROCESSING') await captions.waitForMediaTranscript(mediaId)
  return completedSubtitles(captions, projectId, hash)
}
