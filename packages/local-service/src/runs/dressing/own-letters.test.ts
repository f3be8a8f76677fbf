import { type EditorDocument, readEditorDocument, type TextClip } from '@kavrix/editor-document'
import type { Aspect } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { StoredMedia } from '../../media/media-record.ts'
import { clipDocumentOf, DISPLAY_SIZES } from '../../projects/clip-document.ts'
import { headlineTextIn } from './headline-writing.ts'
import { keepOwnLetters } from './own-letters.ts'

const MEDIA = { mediaId: 'talk', fileName: 'talk.mp4', source: 'media/talk.mp4' } as StoredMedia
const WORDS = ['I', 'cell', 'bikes'].map((text, at) => {
  return { text, start: at * 500, end: at * 500 + 400 }
})

const clipIn = (aspect: Aspect, style?: 'bold'): EditorDocument => {
  const { width, height } = DISPLAY_SIZES[aspect]
  const box: [number, number, number, number] = [0, 0, width, height]
  const cut = { title: 'How I sell bikes', startMs: 0, endMs: 9_000, aspect, style }
  const shots = [{ startMs: 0, endMs: 9_000, cells: [{ box, region: box }] }]
  shots[0]!.cells[0]!.region = [0, 0, 1, 1]
  return structuredClone(
    clipDocumentOf([{ media: MEDIA, cut, shots, words: WORDS }]),
  ) as EditorDocument
}

const headlineIn = ({ project }: EditorDocument) => project.timeline.layers[1]!

const said = ({ project }: EditorDocument): string[] =>
  project.captions!.transcripts.talk!.map(({ text }) => text)

function changed(change: (document: EditorDocument) => void) {
  const [made, own] = [clipIn('9:16'), clipIn('9:16')]
  change(own)
  return { made, own }
}

test('a clip in another shape has the letters that its owner has given it', () => {
  const next = clipIn('16:9')
  const { placement } = next.project.captions!
  keepOwnLetters(
    next,
    changed((own) => {
      const { captions } = own.project!
      Object.assign(captions!, { presetId: 'own', activeWord: { fill: '#ff00aa' } })
      Object.assign(captions!.transcripts!.talk![1]!, { text: 'sell' })
      const { text } = headlineIn(own).clips[0] as TextClip
      Object.assign(text, { value: 'Old\n\nbikes!', runs: [{ ...text.runs[0], end: 11 }] })
    }),
  )
  expect(next.project.captions).toMatchObject({
    presetId: 'own',
    activeWord: { fill: '#ff00aa' },
    placement,
  })
  expect(said(next)).toEqual(['I', 'sell', 'bikes'])
  expect(headlineTextIn(next as never)).toBe('Old bikes!')
  readEditorDocument(next)
})

test('a headline that its owner has taken away does not come back', () => {
  const next = clipIn('1:1')
  keepOwnLetters(
    next,
    changed((own) => void (headlineIn(own).clips = [])),
  )
  expect(headlineTextIn(next as never)).toBeUndefined()
  readEditorDocument(next)
})

test('letters that nobody has changed look as they were ordered', () => {
  const [next, ordered] = [clipIn('1:1', 'bold'), clipIn('1:1', 'bold')]
  keepOwnLetters(
    next,
    changed(() => {}),
  )
  expect(next).toEqual(ordered)
})

test('captions stand where their owner has put them, wherever the faces are now', () => {
  const next = clipIn('9:16')
  next.project.captions!.placement.y = 0.6
  const placement = { x: 0.5, y: 0.3 }
  keepOwnLetters(
    next,
    changed((own) => void Object.assign(own.project.captions!, { placement })),
  )
  expect(next.project.captions).toMatchObject({ placement })
})
