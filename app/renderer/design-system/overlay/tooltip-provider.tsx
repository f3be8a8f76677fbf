import { Tooltip as HeadlessTooltip } from '@base-ui/react/tooltip'
import type { ReactNode } from 'react'

export type TooltipProviderProps = { delay?: number; children?: ReactNode }

/** Once one tooltip is open, its neighbours under the same provider open at once. */
export function TooltipProvider({ delay = 400, children }: TooltipProviderProps) {
  return <HeadlessTooltip.Provider delay={delay}>{children}</HeadlessTooltip.Provider>
}
