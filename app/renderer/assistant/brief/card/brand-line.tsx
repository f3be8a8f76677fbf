import { SwatchBookIcon, VideoIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { Conversation, MediaRecord } from '../../../foundation/api/index.ts'
import { useResourceView } from '../../resources/index.ts'
import { ColourDots, useBrandKit } from '../brand/index.ts'
import { BriefValueLine } from './brief-line.tsx'
import { type BriefReference, REFERENCE_ICONS } from './brief-references.tsx'

type BrandLineProps = {
  isOwnLook: boolean
  hasBrand: boolean
  /** The colours and the reference stand in for a saved brand. */
  colors: string[]
  reference?: BriefReference
  media: Conversation['media']
}

export function BrandLine({ isOwnLook, hasBrand, colors, reference, media }: BrandLineProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  const brand = useBrandKit()
  const kit = hasBrand ? brand.kit : null
  const line = { icon: SwatchBookIcon, label: t('style.title') }
  if (!isOwnLook)
    return <BriefValueLine {...line} value={t('style.auto')} hint={t('style.auto_detail')} />
  if (kit || !reference) {
    return (
      <BriefValueLine
        {...line}
        value={t('style.own')}
        picture={<ColourDots colors={kit?.colors ?? colors.slice(0, 2)} />}
      />
    )
  }
  const { mediaId, kind } = reference
  const KindIcon = REFERENCE_ICONS[kind]
  const picture = mediaId ? (
    <BriefStyleThumbnail mediaId={mediaId} seed={media?.[mediaId]} />
  ) : (
    <KindIcon aria-hidden className="size-4 shrink-0" />
  )
  return <BriefValueLine {...line} value={t(`reference.kind.${kind}`)} picture={picture} />
}

function BriefStyleThumbnail({ mediaId, seed }: { mediaId: string; seed?: MediaRecord }) {
  const { src } = useResourceView(mediaId, seed)
  return src ? (
    <img src={src} alt="" className="size-5 rounded-medium object-cover" />
  ) : (
    <VideoIcon aria-hidden className="size-4 shrink-0" />
  )
}
