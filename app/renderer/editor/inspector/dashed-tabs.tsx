import { type ComponentProps, createContext, useContext, useMemo } from 'react'

type ActiveTab = { value: string; onValueChange: (value: string) => void }

const ActiveTabContext = createContext<ActiveTab | null>(null)

/** The open tab of a side panel, and how its contents open another. */
export function useDashedTabs(): ActiveTab {
  const tabs = useContext(ActiveTabContext)
  if (!tabs) throw new Error('DashedTabs components must be used within DashedTabs')
  return tabs
}

/** Holds the tab strip, which is given the same value and callback, and the contents. */
export function DashedTabs({ value, onValueChange, ...rest }: ComponentProps<'div'> & ActiveTab) {
  const tabs = useMemo(() => ({ value, onValueChange }), [value, onValueChange])
  return (
    <ActiveTabContext value={tabs}>
      <div {...rest} />
    </ActiveTabContext>
  )
}

/** Stays mounted while another tab is open, so that it is found as it was left. */
export function DashedTabsContent({
  value,
  className,
  children,
}: Pick<ComponentProps<'div'>, 'className' | 'children'> & { value: string }) {
  const isOpen = useDashedTabs().value === value
  return (
    <div role="tabpanel" hidden={!isOpen} className={isOpen ? className : undefined}>
      {children}
    </div>
  )
}
