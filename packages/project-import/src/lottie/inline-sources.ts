/*
 * Makes the Lottie clips of a stored project self-contained. Animations already inline are parsed
 * and audited where they are; the others are fetched, audited, given absolute image paths and
 * written back as data URLs. The replacements are gathered during the walk and applied together at
 * the end. A clip that fails adds an issue and keeps its fields.
 */
import {
  auditLottieSource,
  type LottieIssue,
  lottieJsonShape,
  parseInlineLottie,
  resolveLottieImagePaths,
} from '@kavrix/engine/lottie-document'

import { type LegacyProjectDocument, storedClipsOf } from '../format/index.ts'
import { errorMessageOf } from '../issues/index.ts'
import { withClipFields } from '../replace-clips.ts'
import type { SavedRecord } from '../saved-values.ts'

type JsonLoader = (url: string) => Promise<unknown>

/** Checks the animation of every Lottie clip, and fetches those behind an address into the document. */
export async function inlineLottieSources(
  document: LegacyProjectDocument,
  loader?: JsonLoader,
): Promise<{ input: LegacyProjectDocument; issues: LottieIssue[] }> {
  const issues: LottieIssue[] = []
  // Keyed by the clip record itself, not by its id.
  const changes = new Map<SavedRecord, SavedRecord>()
  const audit = (animation: unknown, path: string) => {
    for (const issue of auditLottieSource(animation, lottieJsonShape, path)) issues.push(issue)
  }
  for (const { clip, path: clipPath } of storedClipsOf(document)) {
    if (clip.type !== 'CustomLottieClip' && clip.type !== 'lottie') continue
    const path = `${clipPath}.dataUrl`
    try {
      const source = String(clip.dataUrl ?? '')
      if (source.startsWith('data:')) {
        audit(parseInlineLottie(source), path)
        continue
      }
      const animation = await fetchAnimation(source, loader)
      audit(animation, path)
      // Changes the animation in place. Relative image paths must be resolved before encoding, as
      // a data URL gives them no base: `images/` and `a.png` beside `art/good.json` become one
      // address under `art/images/`.
      resolveLottieImagePaths(animation, source)
      const dataUrl = `data:application/json,${encodeURIComponent(JSON.stringify(animation))}`
      changes.set(clip, { dataUrl })
    } catch (error) {
      issues.push({ code: 'lottie-json-unavailable', path, message: errorMessageOf(error) })
    }
  }
  return { input: withClipFields(document, changes), issues }
}

/** A copy: the loader may keep what it hands out. */
async function fetchAnimation(url: string, loader: JsonLoader | undefined): Promise<object> {
  // Caught for each clip, so without a loader inline animations are still checked.
  if (!loader) throw new Error('A JSON loader is required for external Lottie inspection')
  const animation = await loader(url)
  if (typeof animation !== 'object' || animation === null) throw new Error('Invalid Lottie JSON')
  return structuredClone(animation)
}
