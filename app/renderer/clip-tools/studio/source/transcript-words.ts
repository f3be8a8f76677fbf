import { skipToken, useQuery } from '@tanstack/react-query'

import {
  type CaptionsContext,
  type MediaTranscript,
  useDomain,
} from '../../../foundation/api/index.ts'
import { transcriptsQueryKey } from '../../../foundation/live-events/index.ts'
import { SILENT_QUERY } from '../../silent-query.ts'
import type { TimedWord } from '../../words/index.ts'
import { TRANSCRIPT_STALE_MS } from './collection-source.ts'

async function firstWordsOf(
  captions: CaptionsContext,
  transcripts: readonly MediaTranscript[],
): Promise<TimedWord[] | null> {
  const url = transcripts.find((each) => each.status === 'COMPLETED' && each.url)?.url
  if (!url) return null
  const words = await captions.getTranscriptWords(url)
  return words.map(({ text, start, end }) => ({
    text,
    startTime: start / 1000,
    endTime: end / 1000,
  }))
}

export function useTranscriptWords(mediaId: string | null | undefined) {
  const { domain } = useDomain()
  async function read(id: string) {
    const captions = domain.getCaptionsContext()
    return firstWordsOf(captions, [await captions.getMediaTranscript(id)])
  }
  return useQuery({
    queryKey: [...transcriptsQueryKey, 'media', mediaId, 'words'],
    queryFn: mediaId ? () => read(mediaId) : skipToken,
    ...SILENT_QUERY,
    staleTime: TRANSCRIPT_STALE_MS,
  })
}

export function useProjectWords(projectId: string | null | undefined) {
  const { domain } = useDomain()
  async function read(id: string) {
    const captions = domain.getCaptionsContext()
    return (await firstWordsOf(captions, await captions.getProjectTranscripts(id))) ?? []
  }
  return useQuery({
    queryKey: [...transcriptsQueryKey, 'project', projectId, 'words'],
    queryFn: projectId ? () => read(projectId) : skipToken,
    staleTime: TRANSCRIPT_STALE_MS,
    retry: false,
  })
}

/** The source's words around the document's own, which carry the person's fixes. */
export function wordsAroundOwn(
  sourceWords: readonly TimedWord[] | null | undefined,
  own: readonly TimedWord[],
): TimedWord[] {
  if (!sourceWords || !own[0]) return [...(sourceWords ?? own)]
  const [from, to] = [own[0].startTime, own.at(-1)!.endTime]
  // Midpoints, as stored times are rounded.
  const middleOf = ({ startTime, endTime }: TimedWord) => (startTime + endTime) / 2
  return [
    ...sourceWords.filter((word) => middleOf(word) < from),
    ...own,
    ...sourceWords.filter((word) => middleOf(word) > to),
  ]
}
