/*
 * Ties each edit style family to its translation keys, demo video path and poster, and turns ids
 * into texts that can be shown. The samples are built once when the module loads; the hook reads
 * them and translates at call time.
 */
import { useTranslation } from 'react-i18next'

import type { EditStyleChoice, EditStyleFamily } from '../../foundation/api/index.ts'

/**
 * Eager loading makes the poster addresses available synchronously, and no-inline keeps the images
 * as files of their own instead of data URLs.
 */
const POSTERS = import.meta.glob<string>('./posters/*.jpg', {
  eager: true,
  import: 'default',
  query: '?url&no-inline',
})

const sampleOf = <Family extends EditStyleFamily>(family: Family) =>
  ({
    nameKey: `assistant:brief.edit_style.family.${family}.name`,
    cardKey: `assistant:brief.edit_style.family.${family}.card`,
    videoPath: `assistant/edit-styles/talking-head-v2/${family}.mp4`,
    posterUrl: POSTERS[`./posters/${family}.jpg`],
  }) as const

export const EDIT_STYLE_FAMILY_SAMPLES = {
  minimal: sampleOf('minimal'),
  bold: sampleOf('bold'),
  info: sampleOf('info'),
  elegant: sampleOf('elegant'),
  fun: sampleOf('fun'),
  aesthetic: sampleOf('aesthetic'),
}

/** A family's name and description; that of "auto" is up to whoever offers it. */
export function useFamilyTexts() {
  const { t } = useTranslation()
  return (family: EditStyleChoice, autoDetail?: string | null) => {
    // "auto" has no entry in the samples, so it must be answered before the lookup below.
    if (family === 'auto') return { name: t('assistant:choices.family_auto'), detail: autoDetail }
    const { nameKey, cardKey } = EDIT_STYLE_FAMILY_SAMPLES[family]
    return { name: t(nameKey), detail: t(cardKey) }
  }
}

// Proper names, the same in every language; a look's id is its name in lower case.
const INSPIRATION_LABELS =
  'Native Quiet Clean Caps Punch Boxed Slam Karaoke Neon Street Notes Podcast News Sports Collage Tech Editorial Cinema Luxe Magazine Meme Comic Gaming Soft Crafty Retro'.split(
    ' ',
  )

/**
 * The match is exact against the lower-case label: "neon" gives "Neon", while "Neon", an unknown
 * id or null gives null.
 */
export function inspirationLabelOf(id: string | null): string | null {
  return INSPIRATION_LABELS.find((label) => label.toLowerCase() === id) ?? null
}
