/*
 * Converts between the service's brand record and the kit the interface works with, and sorts new
 * files into the kit's slots. Reading joins each media id with the name and thumbnail remembered
 * for it; writing keeps only the id. Colors are cut to two in both directions.
 */
import type { BrandRecord } from '../../../foundation/api/index.ts'
import { brandLinkSiteOf } from './brand-links.ts'
import { type RememberedBrandFile, storedBrandFileOf } from './remembered-brand-files.ts'

export type BrandFileSlot = 'logo' | 'reference' | 'document'

export type BrandFile = RememberedBrandFile & { mediaId: string }

export type BrandKit = {
  colors: string[]
  files: Partial<Record<BrandFileSlot, BrandFile>>
  links: string[]
}

const MAX_COLORS = 2

export function brandKitOf(record: BrandRecord | null | undefined): BrandKit {
  if (!record) return { colors: [], files: {}, links: [] }
  // The spread order sets what wins: the defaults, then what is remembered for the id, then the id
  // itself. Without an id the result is empty, so the slot gets no key at all.
  const fileIn = (slot: BrandFileSlot, mediaId?: string | null) =>
    mediaId
      ? {
          [slot]: {
            name: '',
            thumbnailUrl: null,
            ...storedBrandFileOf(mediaId),
            mediaId,
          },
        }
      : {}
  return {
    colors: record.colors.slice(0, MAX_COLORS),
    files: {
      ...fileIn('logo', record.logo),
      ...fileIn('reference', record.references[0]),
      ...fileIn('document', record.document),
    },
    links: record.links.map(({ url }) => url),
  }
}

export function brandRecordOf({ colors, files, links }: BrandKit): BrandRecord {
  // The kit does not carry a link's kind, so it is worked out from the address again: a youtu.be
  // link becomes 'video', example.com becomes 'web'.
  return {
    colors: colors.slice(0, MAX_COLORS),
    logo: files.logo?.mediaId ?? null,
    document: files.document?.mediaId ?? null,
    references: files.reference?.mediaId ? [files.reference.mediaId] : [],
    links: links.map((url) => ({ url, kind: brandLinkSiteOf(url) ? 'video' : 'web' })),
  }
}

/**
 * The PDF test comes first, so logo.pdf is a document. After that an SVG, or a name with "logo" in
 * either case, is a logo; the rest, videos included, are references.
 */
export function brandFileSlotOf({ type, name }: File): BrandFileSlot {
  if (type === 'application/pdf') return 'document'
  return type === 'image/svg+xml' || /logo/i.test(name) ? 'logo' : 'reference'
}
