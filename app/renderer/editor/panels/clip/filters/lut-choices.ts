/*
 * Lists the tables on offer, tells which one a clip uses and puts a chosen one on clips. A clip
 * stores just the id of an imported medium, so the way back to a choice leads through the file
 * name in that medium's URL.
 */
import { type FramedClip, mediaFromUrl } from '@kavrix/editor-document'
import { LUT_FILES, type LutId, staticAssetUrl } from '@kavrix/engine/catalogue'

import type { EditorHost } from '../../../host/index.ts'
import { idsOf, lookEdit } from './look-edits.ts'

export const LUT_CHOICES: readonly { key: LutId; label: string }[] = [
  { key: 'NONE', label: 'None' },
  { key: 'TEAL_ORANGE', label: 'Teal Orange' },
  { key: 'WARM_GOLDEN', label: 'Warm Golden' },
  { key: 'MOODY_DARK', label: 'Moody Dark' },
  { key: 'FILM_KODAK', label: 'Film Kodak' },
  { key: 'CLEAN_BRIGHT', label: 'Clean Bright' },
  { key: 'CYBERPUNK', label: 'Cyberpunk' },
  { key: 'BLEACH_BYPASS', label: 'Bleach Bypass' },
  { key: 'SUNSET', label: 'Sunset' },
  { key: 'ARCTIC_BLUE', label: 'Arctic Blue' },
  { key: 'FOREST_GREEN', label: 'Forest Green' },
  { key: 'BW_NOIR', label: 'BW Noir' },
  { key: 'STUDIO_LIGHT', label: 'Studio Light' },
]

export const lutUrlOf = (key: LutId): string => staticAssetUrl(`luts/${LUT_FILES[key]}`)

/** The empty text stands for a table that the panel does not offer. */
export function currentLutOf({ document }: EditorHost, { lut }: FramedClip): LutId | '' {
  if (!lut) return 'NONE'
  const source = document.media.find(({ id }) => id === lut.assetId)?.source
  const url = source?.type === 'local' ? undefined : source?.url
  // Only the last part of the path counts: `luts/a.png?v=2` gives `a.png`.
  const file = url?.split(/[?#]/)[0]?.split('/').at(-1)
  return LUT_CHOICES.find(({ key }) => LUT_FILES[key] === file)?.key ?? ''
}

export async function chooseLut(
  host: EditorHost,
  key: LutId,
  targets: readonly FramedClip[],
): Promise<void> {
  // The import comes first, so no clip refers to a table before its id is known, and a failed
  // import changes none.
  const assetId =
    key === 'NONE'
      ? undefined
      : await host.media.import(mediaFromUrl(lutUrlOf(key), 'image', LUT_FILES[key]))
  const lut = assetId === undefined ? undefined : { assetId, intensity: 1 }
  // Only the ids of the targets are used, as the clips may have changed during the import.
  host.apply(lookEdit(idsOf(targets), 'lut', () => lut))
}
