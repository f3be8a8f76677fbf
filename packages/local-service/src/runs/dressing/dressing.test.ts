import { type EditorDocument, secondsToTicks } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import type { StoredMedia } from '../../media/media-record.ts'
import type { MediaShelf } from '../../media/media-shelf.ts'
import { clipDocumentOf } from '../../projects/clip-document.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import type { RecordStore } from '../../store/record-store.ts'
import type { Brief } from '../brief.ts'
import type { Moment } from '../clips/moment.ts'
import type { StoredRun } from '../record/stored-run.ts'
import { createDressing } from './dressing.ts'
import { createEarlierPictures } from './earlier-pictures.ts'

const TALK = { mediaId: 'talk', fileName: 'talk.mp4', source: 'talk.mp4' } as StoredMedia
const DOG = { ...TALK, mediaId: 'dog', contentKind: 'IMAGE', playback: 'dog.png' } as StoredMedia
const SIZE = { width: 1_080, height: 1_920 }

/** A run before this one showed the dog in its second clip. */
const RUN = {
  conversationId: 'chat',
  projectIds: ['first', 'second'],
  resources: [{ mediaId: 'dog', used: true, piece: 1, at: [4], why: null }],
} as unknown as StoredRun

/** What is told of the dog when this clip is made anew, with what its owner has changed */
function toldAfter(projectId: string, change: (document: EditorDocument) => void = () => {}) {
  const [startMs, endMs] = [0, 12_000]
  const brief = { goal: 'CLIPS', resources: [{ mediaId: 'dog' }] } as unknown as Brief
  const moment = { source: TALK, startMs, endMs, projectId } as Moment
  const media = { get: () => DOG, allOf: () => [] } as unknown as MediaShelf
  const store = { table: () => ({ all: () => [RUN] }) } as unknown as RecordStore
  const mayShow = createEarlierPictures(store)
  const dressing = createDressing({ userId: 'sam', brief }, [moment], [], { media, mayShow })

  const cut = { title: '', startMs, endMs, aspect: '9:16' } as const
  const shots = [{ startMs, endMs, cells: [{ box: [0, 0, 1_080, 1_920], region: [0, 0, 1, 1] }] }]
  const stretch = { media: TALK, cut, shots, words: [] } as never
  const document = clipDocumentOf([stretch]) as EditorDocument
  const project = { projectId: 'next', ...SIZE, durationMs: endMs } as StoredProject
  dressing.dress(0, project, document)
  change(document)
  dressing.look('next', document)
  return dressing.usesIn(['next'])
}

const dogIn = ({ project }: EditorDocument) =>
  project.timeline.layers.find(({ id }) => id === 'brolls')!

test('a clip that is made anew has its own pictures again, and none of other clips', () => {
  expect(toldAfter('first')).toEqual([])
  expect(toldAfter('second')).toMatchObject([{ used: true, piece: 0, at: [3] }])
})

test('a picture is told to be where its owner has put it', () => {
  const moved = toldAfter('second', (document) => {
    dogIn(document).clips[0]!.startTicks = secondsToTicks(6)
  })
  expect(moved).toMatchObject([{ used: true, at: [6], why: null }])
  const removed = toldAfter('second', (document) => {
    dogIn(document).clips = []
  })
  expect(removed).toMatchObject([{ used: false, at: [] }])
})
