import { PencilIcon, PlusIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  cn,
  ColorPicker,
  Popover,
  PopoverCloseButton,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
} from '../../../design-system/index.ts'

export const BRAND_PALETTES = [
  { id: 'pop', colors: ['#FFE135', '#FF4F1F'] },
  { id: 'earth', colors: ['#E39C77', '#3E5A36'] },
  { id: 'gold', colors: ['#EDD08A', '#C9A24A'] },
  { id: 'fresh', colors: ['#7FE0D0', '#2F6BFF'] },
] as const

const FIRST_COLOR = '#7B2CBF'

export type SlotColors = readonly (string | undefined)[]

export function ColourDots({ colors }: { colors: readonly string[] }) {
  if (colors.length === 0) return null
  return (
    <span aria-hidden className="flex shrink-0 -space-x-1">
      {colors.slice(0, 3).map((color, index) => (
        <span
          key={index}
          className="size-4 rounded-full ring-1 ring-on-surface/15"
          style={{ backgroundColor: color }}
        />
      ))}
    </span>
  )
}

function PaletteSlot({ color, onPick }: { color?: string; onPick: (color: string) => void }) {
  const { t } = useTranslation('assistant')
  const label = t('brief_questions.pick_colour')
  return (
    <Popover>
      <PopoverTrigger
        aria-label={label}
        style={{ backgroundColor: color }}
        className={cn(
          'group focus-ring grid h-12 place-items-center rounded-extra-large border',
          color ? 'border-on-surface/10' : 'border-dashed border-outline-field',
        )}
      >
        {color ? (
          <span className="flex items-center gap-1 rounded-full bg-black/60 px-2 py-1 text-caption-highlight text-white opacity-0 transition-opacity group-hover:opacity-100 group-focus-visible:opacity-100">
            <PencilIcon aria-hidden className="size-3" />
            {t('brief_questions.edit_colour')}
          </span>
        ) : (
          <PlusIcon aria-hidden className="size-5 text-on-surface-muted" />
        )}
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent side="top" variant="menu" aria-label={label} className="p-4">
          <h3 className="mb-3 text-body-2 font-semibold">{label}</h3>
          <ColorPicker
            value={color ?? FIRST_COLOR}
            showInputs={false}
            onChange={(hex) => onPick(hex.toUpperCase())}
          />
          <PopoverCloseButton aria-label={t('choices.custom_color.close')} />
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}

export function PaletteSlots({
  colors: [first, second],
  onChange,
}: {
  colors: SlotColors
  onChange: (colors: SlotColors) => void
}) {
  const { t } = useTranslation('assistant')
  return (
    <div className="flex flex-col gap-2">
      <div className="grid grid-cols-2 gap-2">
        <PaletteSlot color={first} onPick={(color) => onChange([color, second])} />
        <PaletteSlot color={second} onPick={(color) => onChange([first, color])} />
      </div>
      <p className="mt-1 text-caption text-on-surface-muted">
        {t('brief_questions.palette_ideas')}
      </p>
      <div className="flex flex-wrap gap-2">
        {BRAND_PALETTES.map(({ id, colors }) => (
          <Button
            key={id}
            size="sm"
            shape="pill"
            variant="tinted"
            intent="basic"
            aria-pressed={colors[0] === first && colors[1] === second}
            onClick={() => onChange(colors)}
          >
            <ColourDots colors={colors} />
            {t(`brand_kit.palette.${id}`)}
          </Button>
        ))}
      </div>
    </div>
  )
}
