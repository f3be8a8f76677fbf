/*
 * Shows a colour as a small button whose popover holds a picker. Each pick passes through
 * `useLiveEdit` as a draft, and the swatch shows the drafted colour meanwhile. Closing the popover
 * settles the draft into one edit; opening it calls the same `settle`, which does nothing while no
 * pick is pending.
 */
import { parseCssColor } from '@kavrix/editor-document'

import {
  cn,
  ColorPicker,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  toHexColor,
} from '../../design-system/index.ts'
import { type EditingProps, useLiveEdit } from './live-edit.ts'

/** As `#rrggbb`; black for what cannot be read. */
export function pickerColourOf(colour: string): string {
  try {
    const [r, g, b] = parseCssColor(colour)
    // Channels come as fractions of 1, and alpha is dropped: `rgba(255, 0, 0, 0.5)` opens the
    // picker on plain red.
    return toHexColor({ r: Math.round(r * 255), g: Math.round(g * 255), b: Math.round(b * 255) })
  } catch {
    return '#000000'
  }
}

type ColourSwatchButtonProps = EditingProps<string> & {
  label: string
  /** Empty where a tooltip of the kit already names the swatch. */
  title?: string
  className?: string
}

export function ColourSwatchButton(props: ColourSwatchButtonProps) {
  const { label, title = label, className, ...editing } = props
  // Lower case on both sides, here and in `onChange`, so that picking `#ff0000` over a stored
  // `#FF0000` counts as no change.
  const live = useLiveEdit({ ...editing, value: editing.value.toLowerCase() })
  const shown = live.shown ?? editing.value
  return (
    <Popover onOpenChange={live.settle}>
      <PopoverTrigger
        aria-label={label}
        title={title}
        className={cn(
          'focus-ring size-7 shrink-0 cursor-pointer rounded-large ring-1 ring-on-surface/30 transition-shadow ring-inset hover:ring-on-surface/50',
          className,
        )}
        style={{ backgroundColor: shown }}
      />
      <PopoverPortal>
        <PopoverContent aria-label={label} collisionPadding={8} className="w-68 p-3">
          <ColorPicker
            className="w-full"
            value={pickerColourOf(shown)}
            onChange={(colour) => live.change(colour, colour.toLowerCase())}
          />
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
