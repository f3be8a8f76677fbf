import { useLayoutEffect, useRef } from 'react'

import { cn } from '../variants.ts'

export type TimeListBoxProps = {
  label: string
  options: readonly string[]
  selected: string
  onSelect: (option: string) => void
}

export function TimeListBox({ label, options, selected, onSelect }: TimeListBoxProps) {
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const chosen = list.current?.querySelector<HTMLElement>('[aria-selected=true]')
    if (!list.current || !chosen) return
    list.current.scrollTop =
      chosen.offsetTop - list.current.clientHeight / 2 + chosen.offsetHeight / 2
  }, [])
  return (
    <div
      ref={list}
      role="listbox"
      aria-label={label}
      className="scrollbar-thin relative flex h-full flex-col gap-0.5 overflow-y-auto overscroll-contain rounded-large border border-outline p-1"
    >
      {options.map((option) => (
        <button
          key={option}
          type="button"
          role="option"
          aria-selected={option === selected}
          onClick={() => onSelect(option)}
          className={cn(
            'h-8 shrink-0 rounded-medium text-body-2 tabular-nums outline-none focus-visible:ring-2 focus-visible:ring-main',
            option === selected ? 'bg-main font-semibold text-on-main' : 'hover:bg-panel-hovered',
          )}
        >
          {option}
        </button>
      ))}
    </div>
  )
}
