import type { CaptionsContext } from '../../../foundation/api/index.ts'

/** Where the words of a medium lie, once somebody has listened to it. */
export async function completedSubtitles(
  captions: CaptionsContext,
  projectId: string,
  key: string,
) {
  const { transcript } = await captions.getSubtitlesForMedia(projectId, key)
  if (transcript?.status !== 'COMPLETED' || !transcript.url) return undefined
  return { url: transcript.url, language: transcript.language }
}
