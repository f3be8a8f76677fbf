import { type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'

import { FoldToggle } from './fold-toggle.tsx'

type FoldedProps = {
  label: string
  /** What stands at the end of its line */
  end?: ReactNode
  isOpenAtFirst?: boolean
  children: ReactNode
}

/** What somebody may choose beside all that a plan does, folded away until they want it. */
export function Folded({ label, end, isOpenAtFirst = false, children }: FoldedProps) {
  const [isOpen, setOpen] = useState(isOpenAtFirst)
  const ownRef = useRef<HTMLDivElement>(null)
  const toggle = () => {
    flushSync(() => setOpen(!isOpen))
    ownRef.current?.scrollIntoView({ block: 'nearest' })
  }
  return (
    <div ref={ownRef} className="mt-1 scroll-mb-4">
      <div className="flex items-center justify-between gap-4">
        <FoldToggle isOpen={isOpen} onToggle={toggle}>
          {label}
        </FoldToggle>
        {end}
      </div>
      {isOpen && <div className="pb-2">{children}</div>}
    </div>
  )
}
