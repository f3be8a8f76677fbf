import { meanOf } from '@kavrix/request-reader'

import {
  type ClipSentence,
  type LikelyPassage,
  type Part,
  saidPassagesOf,
  sharedMsOf,
  speechIn,
  spokenSentencesOf,
  storyPartsIn,
  storySentencesOf,
  type Stretch,
  titlesIn,
  topicSearchIn,
  wordsWithin,
} from '../../choosing/index.ts'
import { filmWordOf } from '../../film-names/film-words.ts'
import { isNameOf } from '../../film-names/film.ts'
import type { KnownMeanings } from '../../meaning/known-meanings.ts'
import { type HeardVideo, wordsIn } from '../../media/heard-video.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import type { SpokenWord } from '../../media/speech.ts'
import type { Transcripts } from '../../media/transcripts.ts'
import { aspectOf } from '../../projects/clip-document.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import { isMood, topicNamed } from '../../requests/index.ts'
import { heardVideosOf } from '../../runs/film/heard-videos.ts'
import type { Delivered } from '../../runs/record/delivered.ts'
import type { StoredRun } from '../../runs/record/stored-run.ts'
import { toldPartsOf } from '../../runs/record/taken.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type { StoredConversation } from '../conversation/conversation-shelf.ts'
import { lengthOf, ownVideosOf, videosIn } from '../conversation/conversation-videos.ts'
import type { Facts } from '../wish/facts.ts'
import { filmsOf, knownFilmsOf } from './films-spoken-of.ts'
import { heardFilmsOf } from './films-wanted.ts'

type Collaborators = {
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
  const partsOf = (projectId: string) =>
    deliveredIn(conversationId).filter((part) => part.projectId === projectId)
  // Many ask for the same words, and reading those of hours takes long.
  const heard = new Map<string, HeardVideo | undefined>()
  const heardIn = (mediaId: string): HeardVideo | undefined => {
    if (!heard.has(mediaId))
      heard.set(mediaId, heardVideosOf({ media: [mediaId] }, { media, transcripts })[0])
    return heard.get(mediaId)
  }
  const sentences = new Map<string, Part[]>()
  const sentencesIn = (video: HeardVideo): Part[] => {
    const { mediaId } = video.source
    if (!sentences.has(mediaId)) {
      const all = spokenSentencesOf(wordsIn(video))
      sentences.set(
        mediaId,
        all.map(({ startMs, endMs }) => ({ mediaId, startMs, endMs })),
      )
    }
    return sentences.get(mediaId)!
  }
  /** Those of all sentences of a video that mostly lie in these parts, by their places */
  const sentencesWithin = (video: HeardVideo, parts: Part[]): number[] =>
    sentencesIn(video).flatMap(({ startMs, endMs }, at) => {
      const middle = (startMs + endMs) / 2
      return parts.some((part) => middle >= part.startMs && middle < part.endMs) ? at : []
    })
  const wordsOf = (part: Part): SpokenWord[] => {
    const video = heardIn(part.mediaId)
    return video ? wordsWithin(wordsIn(video), part) : []
  }
  const saidWithin = (part: Part): string =>
    wordsOf(part)
      .map(({ text }) => text)
      .join(' ')
  const spokenAround = (parts: Part[], planned?: Stretch[]): ClipSentence[] | undefined => {
    const video = parts[0] && heardIn(parts[0].mediaId)
    if (!video || wordsIn(video).length === 0) return undefined
    return storySentencesOf(speechIn({ videos: [video], barred: [] }, video), parts, planned)
  }
  return {
    videoMs: lengthOf(videos) ?? Infinity,
    videoCount: videos.length,
    mediaIds: videos.map(({ mediaId }) => mediaId),
    isVideo: (mediaId) => ownVideos.has(mediaId),
    isDelivered: deliveredIn(conversationId).length > 0,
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
        deliveredIn(conversationId).flatMap(({ projectId, isOfSummary, ...part }) =>
          projectId &&
          !isOfSummary &&
          part.mediaId === passage.mediaId &&
          sharedMsOf(part, passage) > 0
            ? projectId
            : [],
        )
      return passages.filter(({ isSaid }) => isSaid).map(showing)
    },
    meantIn: (name, projectIds) => {
      const shown = projectIds.map(partsOf)
      const used = [...new Set(shown.flat().map(({ mediaId }) => mediaId))]
      const heard = heardVideosOf({ media: used }, { media, transcripts })
      const found = (heard.length > 0 && knownMeanings?.passagesOf(name, heard)) || []
      // Who names the moose means no clip in which nobody speaks of it.
      const isSaid = found[0]?.isSaid && !isMood(name)
      const passages = isSaid ? found.filter((each) => each.isSaid) : found
      const isShown = ({ around }: LikelyPassage, parts: Part[]): boolean =>
        parts.some((part) => part.mediaId === around.mediaId && sharedMsOf(part, around) > 0)
      return shown.map((parts) => passages.find((each) => isShown(each, parts))?.likeness ?? 0)
    },
    kindsOf: (parts) => {
      const video = heardIn(parts[0]!.mediaId)
      if (!video || !knownMeanings) return new Float32Array()
      const kinds = knownMeanings.kindsIn(video)
      const own = kinds && sentencesWithin(video, parts).flatMap((at) => kinds[at] ?? [])
      return own && (own.length > 0 ? meanOf(own) : new Float32Array())
    },
    nearnessOf: (phrases, parts) => {
      const video = heardIn(parts[0]!.mediaId)
      if (!video || !knownMeanings) return {}
      const near = phrases.map((phrase) => knownMeanings.nearnessIn(phrase, video))
      if (near.includes(undefined)) return undefined
      const inside = sentencesWithin(video, parts)
      if (inside.length === 0) return {}
      const nearest = near.map((ofAll) => Math.max(...inside.map((at) => ofAll![at] ?? 0)))
      return Object.fromEntries(phrases.map((phrase, at) => [phrase, nearest[at]!]))
    },
    partsOf: (projectId) =>
      toldPartsOf(partsOf(projectId)).map(({ mediaId, startMs, endMs }) => {
        return { mediaId, startMs, endMs }
      }),
    saidIn: (projectId) => partsOf(projectId).map(saidWithin).join(' '),
    saidWithin,
    titleWithin: (part) => titlesIn(wordsOf(part))[0] ?? '',
    spokenNear: (projectId, planned) => spokenAround(toldPartsOf(partsOf(projectId)), planned),
    spokenAround,
    storiesTold: () =>
      filmsOf(conversation, media).flatMap(({ mediaId }) => {
        const video = heardIn(mediaId)
        return video ? storyPartsIn(speechIn({ videos: [video], barred: [] }, video), mediaId) : []
      }),
    resultsOf: (projectIds) => {
      const results = projectIds.flatMap((id) => own.find((each) => each.projectId === id) ?? [])
      return {
        projectIds: results.map(({ projectId }) => projectId),
        titles: results.map(({ title }) => title),
        shapes: results.map(aspectOf),
        lengthsMs: results.flatMap(({ durationMs }) => durationMs ?? []),
        scores: results.flatMap(({ score }) => score ?? []),
        topics: results.map(({ projectId }) => (partsOf(projectId)[0]?.topics ?? []).join(', ')),
      }
    },
  }
}
