import { type Part, saidPassagesOf, sharedMsOf, topicSearchIn } from '../../choosing/index.ts'
import { filmWordOf } from '../../film-names/film-words.ts'
import { isNameOf } from '../../film-names/film.ts'
import type { KnownMeanings } from '../../meaning/known-meanings.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { Transcripts } from '../../media/transcripts.ts'
import { aspectOf } from '../../projects/clip-document.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import { ownWorkIn } from '../../projects/stored-project.ts'
import { topicNamed } from '../../requests/index.ts'
import type { Delivered } from '../../runs/record/delivered.ts'
import type { StoredRun } from '../../runs/record/stored-run.ts'
import { isJoined, type Taken, toldPartsOf } from '../../runs/record/taken.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type { StoredConversation } from '../conversation/conversation-shelf.ts'
import { lengthOf, ownVideosOf, videosIn } from '../conversation/conversation-videos.ts'
import type { Facts } from '../wish/facts.ts'
import { filmsOf, knownFilmsOf } from './films-spoken-of.ts'
import { heardFilmsOf } from './films-wanted.ts'
import { meaningsHeard } from './meanings-heard.ts'
import { createWordsHeard } from './words-heard.ts'

export type Collaborators = {
  store: Pick<RecordStore, 'table'>
  media: MediaShelf
  projects: ProjectShelf
  transcripts: Pick<Transcripts, 'hearingOf'>
  deliveredIn: Delivered
  knownMeanings?: Pick<KnownMeanings, 'passagesOf' | 'nearnessIn' | 'kindsIn'>
}

export function factsOf(
  conversation: StoredConversation,
  { store, media, projects, transcripts, deliveredIn, knownMeanings }: Collaborators,
): Facts {
  const { conversationId, userId } = conversation
  const own = projects.allOf(userId)
  const ownVideos = ownVideosOf(conversation, media)
  const videos = videosIn(conversation, media).map((id) => media.find(userId, id))
  // They are asked for each clip many times, and nothing is delivered meanwhile.
  let taken: Taken[] | undefined
  const delivered = (): Taken[] => (taken ??= deliveredIn(conversationId))
  const partsOf = (projectId: string) => delivered().filter((part) => part.projectId === projectId)
  /** What a clip was asked for, or else another version of it: whoever wants it wide, too, names no topic again. */
  const topicsOf = (projectId: string): string[] => {
    const [own] = partsOf(projectId)
    if (!own || own.topics?.length) return own?.topics ?? []
    const isVersion = (each: Part): boolean =>
      each.mediaId === own.mediaId && sharedMsOf(each, own) > (own.endMs - own.startMs) / 2
    const version = delivered().find((each) => each.topics?.length && isVersion(each))
    return version?.topics ?? []
  }
  const words = createWordsHeard({ media, transcripts })
  const { saidWithin, titlesWithin, spokenAround, storiesIn } = words
  return {
    videoMs: lengthOf(videos) ?? Infinity,
    videoCount: videos.length,
    mediaIds: videos.map(({ mediaId }) => mediaId),
    isVideo: (mediaId) => ownVideos.has(mediaId),
    isDelivered: delivered().length > 0,
    stopOf: (runId) => {
      const { status, projectIds } = store.table<StoredRun>('runs').get(runId) ?? {}
      if (status === 'FAILED') return 'failed'
      return status === 'CANCELLED' && projectIds?.length === 0 ? 'cancelled' : undefined
    },
    filmCalled: (stems) => {
      const films = knownFilmsOf(conversation, { media, transcripts })
      const [film, other] = films.filter((each) => isNameOf(stems, each))
      return film && !other && films.length > 1 ? filmWordOf(film.mediaId) : undefined
    },
    filmsIn: (projectId) => partsOf(projectId).map(({ mediaId }) => filmWordOf(mediaId)),
    showing: (phrase, isNamed) => {
      const used = heardFilmsOf(conversation, { media, transcripts })
      const topic = topicNamed(phrase)
      const passages = isNamed
        ? topicSearchIn(used, topic).passagesBy()
        : (saidPassagesOf(used, topic, 1) ?? [])
      const showing = (passage: Part): string[] =>
        delivered().flatMap(({ projectId, isOfSummary, ...part }) =>
          projectId &&
          !isOfSummary &&
          part.mediaId === passage.mediaId &&
          sharedMsOf(part, passage) > 0
            ? projectId
            : [],
        )
      return passages.filter(({ isSaid }) => isSaid).map(showing)
    },
    ...meaningsHeard(words, partsOf, knownMeanings),
    partsOf: (projectId) =>
      toldPartsOf(partsOf(projectId)).map(({ mediaId, startMs, endMs }) => {
        return { mediaId, startMs, endMs }
      }),
    shownIn: (projectId) =>
      partsOf(projectId).map(({ mediaId, startMs, endMs, isCut, isJoint }) => {
        const follows = { ...(isCut && { isCut }), ...(isJoint && { isJoint }) }
        return { mediaId, startMs, endMs, ...follows }
      }),
    ownWorkIn: (projectId) => own.filter((each) => each.projectId === projectId).map(ownWorkIn)[0],
    saidIn: (projectId) => partsOf(projectId).map(saidWithin).join(' '),
    saidWithin,
    titleWithin: (part) => titlesWithin(part)[0] ?? '',
    titlesWithin,
    spokenNear: (projectId, planned) => {
      const parts = partsOf(projectId)
      // What is said in one that was put together belongs to several stories.
      return isJoined(parts) ? undefined : spokenAround(toldPartsOf(parts), planned)
    },
    spokenAround,
    storiesTold: () => filmsOf(conversation, media).flatMap(({ mediaId }) => storiesIn(mediaId)),
    resultsOf: (projectIds) => {
      const results = projectIds.flatMap((id) => own.find((each) => each.projectId === id) ?? [])
      return {
        projectIds: results.map(({ projectId }) => projectId),
        titles: results.map(({ title }) => title),
        shapes: results.map(aspectOf),
        lengthsMs: results.flatMap(({ durationMs }) => durationMs ?? []),
        scores: results.flatMap(({ score }) => score ?? []),
        topics: results.map(({ projectId }) => topicsOf(projectId).join(', ')),
      }
    },
  }
}
