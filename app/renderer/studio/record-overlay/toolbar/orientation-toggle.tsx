/*
 * Shows the current orientation on a pill button and opens a menu to choose another. The value is
 * held by the caller: selecting an item only calls onValueChange, and the button changes when the
 * new value comes back.
 */
import { ChevronDownIcon, RectangleHorizontalIcon, RectangleVerticalIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '../../../design-system/index.ts'
import type { Orientation } from '../geometry/index.ts'

/**
 * The menu lists the orientations in this order.
 */
const ORIENTATIONS = ['portrait', 'landscape'] as const

type OrientationToggleProps = {
  value: Orientation
  onValueChange: (orientation: Orientation) => void
  className?: string
}

export function OrientationToggle({ value, onValueChange, className }: OrientationToggleProps) {
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button size="sm" variant="tinted" intent="basic" shape="pill" className={className}>
          <OrientationName orientation={value} />
          <ChevronDownIcon />
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="start">
        {ORIENTATIONS.map((orientation) => (
          <DropdownMenuItem key={orientation} onSelect={() => onValueChange(orientation)}>
            <OrientationName orientation={orientation} />
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

/**
 * Used by both the button and the menu items, so an orientation has the same icon and wording in
 * both places. Whatever is not portrait is shown as horizontal.
 */
function OrientationName({ orientation }: { orientation: Orientation }) {
  const { t } = useTranslation('studio')
  const isPortrait = orientation === 'portrait'
  return (
    <>
      {isPortrait ? <RectangleVerticalIcon /> : <RectangleHorizontalIcon />}
      {t(isPortrait ? 'aspect_ratio.vertical' : 'aspect_ratio.horizontal')}
    </>
  )
}
