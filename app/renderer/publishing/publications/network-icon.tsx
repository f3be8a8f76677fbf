import {
  cn,
  InstagramIcon,
  TikTokIcon,
  TwitchIcon,
  YouTubeIcon,
} from '../../design-system/index.ts'
import type { SocialNetwork } from '../../foundation/api/index.ts'

const MARKS = {
  youtube: [YouTubeIcon, 'text-[#ff0033]'],
  twitch: [TwitchIcon, 'text-[#9146ff]'],
  tiktok: [TikTokIcon, 'text-on-surface'],
  instagram: [InstagramIcon, 'text-[#e1306c]'],
} as const

/** A network's mark in its own colour, on a disc. */
export function NetworkIcon({
  network,
  className,
}: {
  network: SocialNetwork
  className?: string
}) {
  const [Mark, colour] = MARKS[network]
  return (
    <span
      aria-hidden
      className={cn(
        'grid size-10 shrink-0 place-items-center rounded-full bg-wash/6',
        colour,
        className,
      )}
    >
      <Mark className="size-1/2" />
    </span>
  )
}
