import { createContext, type ReactNode, use, useMemo } from 'react'

import { cn } from '../../../design-system/index.ts'

const ActiveTab = createContext<{ value: string } | undefined>(undefined)

type TabsProps<Tab extends string> = { value: Tab; className?: string; children?: ReactNode }

/** The tab strip inside is the kit's `TabList`, given the same value and callback. */
export function DashedTabs<Tab extends string>(
  props: TabsProps<Tab> & { onValueChange: (value: Tab) => void },
) {
  const { value, onValueChange, className, children } = props
  const tabs = useMemo(() => ({ value, onValueChange }), [value, onValueChange])
  return (
    <ActiveTab value={tabs}>
      <div className={cn('flex min-h-0 flex-col', className)}>{children}</div>
    </ActiveTab>
  )
}

/** Stays mounted while hidden, and so keeps what was typed and loaded. */
export function DashedTabsContent({ value, className, children }: TabsProps<string>) {
  const tabs = use(ActiveTab)
  if (!tabs) throw new Error('DashedTabs components must be used within DashedTabs')
  return (
    <div role="tabpanel" hidden={tabs.value !== value} className={className}>
      {children}
    </div>
  )
}
