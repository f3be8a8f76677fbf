/*
 * Wraps a textarea in TextField's look and lets CSS alone make it grow between two row counts. The
 * counter is drawn here, as the text lives on the textarea and not on TextField.
 */
import type { ChangeEvent, ComponentProps, CSSProperties } from 'react'

import type { FieldState } from '../form/form-field.tsx'
import { cn } from '../variants.ts'
import { CharacterCounter } from './character-counter.tsx'
import { TextField, useTextLength } from './text-field.tsx'

export const TEXTAREA_MAX_ROWS = 8

export type TextareaProps = ComponentProps<'textarea'> & {
  state?: FieldState
  onValueChange?: (text: string) => void
  /**
   * Has an effect only when isAutoGrow is off, which it is not by default.
   */
  isResizable?: boolean
  /** Grows with its text up to `maxRows`, then scrolls. */
  isAutoGrow?: boolean
  maxRows?: number
  counterMax?: number
}

export function Textarea({
  className,
  state,
  disabled,
  readOnly,
  rows = 1,
  isResizable = true,
  isAutoGrow = true,
  maxRows = TEXTAREA_MAX_ROWS,
  counterMax,
  onChange,
  onValueChange,
  style,
  ...rest
}: TextareaProps) {
  const { length, remember } = useTextLength(rest)
  const hasCounter = counterMax !== undefined
  // CSS variables for the height limits. The chrome is padding plus border: 10 + 10 + 2 = 22 px,
  // or 44 with the wider bottom padding that keeps text off the counter. One to eight rows of 22
  // px thus range from 44 to 198 px. The caller's style comes last and can replace these.
  const growth = {
    '--rows': rows,
    '--max-rows': Math.max(rows, maxRows),
    '--chrome': hasCounter ? '44px' : '22px',
    ...style,
  } as CSSProperties
  const control = (
    <TextField asChild state={state} disabled={disabled} readOnly={readOnly}>
      <textarea
        rows={rows}
        style={growth}
        className={cn(
          'block overflow-y-auto py-2.5 leading-[22px] text-pretty whitespace-pre-wrap md:leading-[22px]',
          isResizable && !isAutoGrow ? 'resize-y' : 'resize-none',
          isAutoGrow &&
            'field-sizing-content max-h-[calc(var(--max-rows)*1lh+var(--chrome))] min-h-[calc(var(--rows)*1lh+var(--chrome))]',
          hasCounter && 'pb-8',
          className,
        )}
        onChange={(event: ChangeEvent<HTMLTextAreaElement>) => {
          remember(event.target.value)
          onChange?.(event)
          onValueChange?.(event.target.value)
        }}
        {...rest}
      />
    </TextField>
  )
  if (!hasCounter) return control
  return (
    <div className="relative w-full">
      {control}
      <CharacterCounter
        value={length}
        max={counterMax}
        className="pointer-events-none absolute right-3 bottom-2.5"
      />
    </div>
  )
}
