/*
 * Renders a link with the looks of a button that opens in a new tab, where `noopener noreferrer`
 * gives the opened page neither a handle on this window nor its address as referrer.
 */
import { ArrowUpRightIcon } from 'lucide-react'

import { Button } from '../../../design-system/index.ts'

export function ExternalLinkButton({ href, children }: { href: string; children: string }) {
  return (
    <Button asChild variant="tinted" intent="basic" size="sm" className="w-fit">
      <a href={href} target="_blank" rel="noopener noreferrer">
        {children}
        <ArrowUpRightIcon aria-hidden />
      </a>
    </Button>
  )
}
