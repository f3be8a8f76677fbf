export const VIDEO_MS = 2_400_000

const filmOf = (fileName: string, durationMs: number) => ({
  mediaId: fileName.replace(/\.\w+$/, ''),
  contentKind: 'VIDEO',
  fileName,
  durationMs,
  width: 1920,
  height: 1080,
  hasAudio: true,
  projectIds: [],
})
export type SentFilm = ReturnType<typeof filmOf>

/** What a conversation is about in which nobody sends anything else */
export const USUAL_FILM: SentFilm = { ...filmOf('My video.mp4', VIDEO_MS), mediaId: 'talk' }

const SENT = /^«([^»]+)» ?/

/** "«first take.mp4 90, second take.mp4 120» Make one film of these" sends two films of so many seconds. */
export function sentIn(message: string): { films: SentFilm[]; text: string } {
  const films = (SENT.exec(message)?.[1] ?? '').split(', ').flatMap((film) => {
    const [, fileName, seconds] = /^(.+) (\d+)$/.exec(film) ?? []
    return fileName ? filmOf(fileName, Number(seconds) * 1_000) : []
  })
  return { films, text: message.replace(SENT, '') }
}
