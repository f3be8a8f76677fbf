import { editorDocumentFormat } from '@kavrix/editor-document'

import { Refusal } from '../server/answer.ts'
import { type Fields, isFields, recordsOf } from '../server/fields.ts'
import { parseJson } from '../server/request.ts'
import { TICKS_PER_MS } from './document-time.ts'

export type DocumentFacts = { width: number; height: number; durationMs: number }

/** What the service reads of an editor document; anything else is refused. */
export function documentFactsOf(text: string): DocumentFacts {
  const document = parseJson(text)
  const project = isFields(document) && document.format === editorDocumentFormat && document.project
  if (!isFields(project) || !isFields(project.display) || !isFields(project.timeline)) {
    throw new Refusal(422, 'InvalidProjectDocumentException')
  }
  const { width, height } = project.display
  if (typeof width !== 'number' || typeof height !== 'number') {
    throw new Refusal(422, 'InvalidProjectDocumentException')
  }
  return { width, height, durationMs: durationOf(project.timeline) }
}

function durationOf({ layers, layersAboveCaptions }: Fields): number {
  const items = [layers, layersAboveCaptions]
    .flatMap(recordsOf)
    .filter((layer) => layer.hidden !== true)
    .flatMap((layer) => recordsOf(layer.clips))
  const ends = items.map((item) => numberOf(item.startTicks) + numberOf(item.durationTicks))
  return Math.round(Math.max(0, ...ends) / TICKS_PER_MS)
}

const numberOf = (value: unknown): number => (typeof value === 'number' ? value : 0)
