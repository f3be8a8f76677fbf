import { readFileSync } from 'node:fs'

import { deepEqual, type EditorDocument, readEditorDocument } from '@kavrix/editor-document'

import type { ObjectStore, StoredObject } from '../storage/object-store.ts'

/** An object is never written over, and every plan asks for the same drafts again. */
const known = new WeakMap<StoredObject, boolean>()

function compare(one: string, other: string): boolean {
  const read = (file: string): EditorDocument =>
    readEditorDocument(JSON.parse(readFileSync(file, 'utf8')))
  try {
    return deepEqual(read(one), read(other))
  } catch {
    // The older editor writes in another format.
    return false
  }
}

/** Whether a draft says the same as what is saved. */
export function areSameDocuments(
  draft: StoredObject,
  saved: StoredObject,
  { fileOf }: Pick<ObjectStore, 'fileOf'>,
): boolean {
  const isSame = known.get(draft) ?? compare(fileOf(draft), fileOf(saved))
  known.set(draft, isSame)
  return isSame
}
