import { SwatchBookIcon, VideoIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { AgentBrief, Conversation, MediaRecord } from '../../../foundation/api/index.ts'
import { useResourceView } from '../../resources/index.ts'
import { ColourDots } from '../brand/index.ts'
import { isLookReference } from '../draft/index.ts'
import { BriefValueLine } from './brief-line.tsx'
import { briefReferencesOf, REFERENCE_ICONS } from './brief-references.tsx'

type Brand = NonNullable<AgentBrief['style']>

/** What the results of a job will show of brands: of several clips that it changes, each may have its own. */
export function brandsOf({ style, clips = [] }: AgentBrief): Brand[] {
  const all = [style, ...clips.map((clip) => clip.style)].flatMap((brand): [string, Brand][] => {
    const { logo, colors = [] } = brand ?? {}
    return brand && (logo || colors.length > 0) ? [[[logo, ...colors].join(), brand]] : []
  })
  return [...new Map(all).values()]
}

type BrandLineProps = {
  /** The job as it will be started */
  asked: AgentBrief
  /** Without one, a reference stands in for it. */
  hasBrand: boolean
  media: Conversation['media']
}

export function BrandLine({ asked, hasBrand, media }: BrandLineProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  const line = { icon: SwatchBookIcon, label: t('style.title') }
  const brands = brandsOf(asked)
  const looks = hasBrand ? [] : briefReferencesOf(asked, media).filter(isLookReference)
  const reference = looks.find(({ mediaId }) => mediaId) ?? looks[0]
  if (reference) {
    const { mediaId, kind } = reference
    const KindIcon = REFERENCE_ICONS[kind]
    const picture = mediaId ? (
      <MediaPicture mediaId={mediaId} seed={media?.[mediaId]} className="w-5 object-cover" />
    ) : (
      <KindIcon aria-hidden className="size-4 shrink-0" />
    )
    return <BriefValueLine {...line} value={t(`reference.kind.${kind}`)} picture={picture} />
  }
  const isBare = !asked.style || asked.style.logo === null
  if (isBare && brands.length === 0)
    return <BriefValueLine {...line} value={t('style.auto')} hint={t('style.auto_detail')} />
  const pictures = brands.map(({ logo, colors = [] }, index) => (
    <span key={index} className="flex shrink-0 items-center gap-1.5">
      {logo && (
        <MediaPicture mediaId={logo} seed={media?.[logo]} className="max-w-16 object-contain" />
      )}
      <ColourDots colors={colors.slice(0, 2)} />
    </span>
  ))
  return <BriefValueLine {...line} value={t('style.own')} picture={pictures} />
}

type MediaPictureProps = { mediaId: string; seed?: MediaRecord; className: string }

function MediaPicture({ mediaId, seed, className }: MediaPictureProps) {
  const { src, name } = useResourceView(mediaId, seed)
  return src ? (
    <img src={src} alt={name} className={cn('h-5 rounded-medium', className)} />
  ) : (
    <VideoIcon aria-hidden className="size-4 shrink-0" />
  )
}
