import { isFields, recordsOf } from '../server/fields.ts'
import { mediaPlaceOf, type MediaReader } from './render-media.ts'

/**
 * The first file of a computer that a document shows and the service was never sent. The page sends
 * no file that is only needed to undo a cut, so none of those is missed.
 */
export function unsentMediaIn(saved: unknown, reader: MediaReader): string | undefined {
  if (!isFields(saved) || !isFields(saved.project) || !isFields(saved.project.timeline)) {
    return undefined
  }
  const { cutMaterial: _notShown, ...timeline } = saved.project.timeline
  const shown = JSON.stringify({ ...saved.project, timeline })
  const unsent = recordsOf(saved.media).find(({ id, source }) => {
    if (!isFields(source) || source.type !== 'local' || typeof source.contentHash !== 'string') {
      return false
    }
    const { kind } = mediaPlaceOf({ contentHash: source.contentHash }, reader)
    return kind === 'foreign' && shown.includes(JSON.stringify(id))
  })
  return unsent && String(unsent.id)
}
