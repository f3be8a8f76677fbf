import {
  FileTextIcon,
  FolderHeartIcon,
  ImageIcon,
  LinkIcon,
  PaletteIcon,
  SparklesIcon,
  VideoIcon,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { OPTION_LOOK } from '../../cards/index.ts'
import { BrandFilesInput, BrandLinksInput, SavedBrand } from './brand-inputs.tsx'
import type { BrandKit } from './brand-kit.ts'
import { PaletteSlots, type SlotColors } from './palette-slots.tsx'

export type BrandAnswer = {
  kind: 'mine' | 'colours' | 'yours' | null
  files: readonly File[]
  links: readonly string[]
  colors: SlotColors
}

const BRAND_KINDS = [
  ['link', LinkIcon],
  ['pdf', FileTextIcon],
  ['video', VideoIcon],
  ['image', ImageIcon],
] as const

export function BrandQuestion({
  answer,
  kit,
  onChange,
}: {
  answer: BrandAnswer
  /** The brand as it is saved. */
  kit: BrandKit | null
  onChange: (change: Partial<BrandAnswer>) => void
}) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief_questions' })
  const option = (kind: NonNullable<BrandAnswer['kind']>, icon: ReactNode, hint: ReactNode) => (
    <button
      type="button"
      aria-pressed={answer.kind === kind}
      className={cn(OPTION_LOOK, 'flex items-start gap-2.5 p-3')}
      onClick={() => onChange({ kind })}
    >
      <span
        aria-hidden
        className="grid size-8 shrink-0 place-items-center rounded-full bg-wash/7 [&_svg]:size-4"
      >
        {icon}
      </span>
      <span className="flex min-w-0 flex-col gap-1">
        <span className="text-body-2 font-semibold">{t(`brand_${kind}`)}</span>
        <span className="text-caption text-on-surface-muted">{hint}</span>
      </span>
    </button>
  )
  return (
    <div className="flex flex-col gap-3">
      <div className="grid gap-2 @xl:grid-cols-3">
        {option('mine', <FolderHeartIcon />, <BrandKindChips />)}
        {option('colours', <PaletteIcon />, t('brand_colours_hint'))}
        {option('yours', <SparklesIcon />, t('brand_yours_hint'))}
      </div>
      {answer.kind === 'mine' && (
        <>
          {kit && <SavedBrand kit={kit} added={answer} />}
          <BrandFilesInput values={answer.files} onChange={(files) => onChange({ files })} />
          <BrandLinksInput values={answer.links} onChange={(links) => onChange({ links })} />
        </>
      )}
      {answer.kind === 'colours' && (
        <PaletteSlots colors={answer.colors} onChange={(colors) => onChange({ colors })} />
      )}
    </div>
  )
}

function BrandKindChips() {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief_questions' })
  return (
    <span className="flex flex-wrap gap-1">
      {BRAND_KINDS.map(([kind, KindIcon]) => (
        <span
          key={kind}
          className="flex items-center gap-1 rounded-medium bg-wash/7 px-1.5 text-small"
        >
          <KindIcon aria-hidden className="size-3" />
          {t(`kind_${kind}`)}
        </span>
      ))}
    </span>
  )
}
