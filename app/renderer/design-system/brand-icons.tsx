/*
 * Draws four brand marks as inline SVG icons. Each exported icon hands its props to one shared
 * frame with a 24 by 24 grid and gives it a single path as its child.
 */
import type { ComponentProps } from 'react'

type BrandIconProps = ComponentProps<'svg'>

/**
 * The caller's props are spread after the defaults, so a width or fill given to an icon wins;
 * without a fill it takes the text colour around it. The even-odd rule makes a shape inside
 * another a hole, whichever way its outline runs.
 */
function BrandIcon({ children, ...rest }: BrandIconProps) {
  return (
    <svg
      viewBox="0 0 24 24"
      width="24"
      height="24"
      fill="currentColor"
      fillRule="evenodd"
      {...rest}
    >
      {children}
    </svg>
  )
}

export function YouTubeIcon(props: BrandIconProps) {
  return (
    <BrandIcon {...props}>
      <path d="M6 5h12a4 4 0 0 1 4 4v6a4 4 0 0 1-4 4H6a4 4 0 0 1-4-4V9a4 4 0 0 1 4-4Zm4 4v6l5-3Z" />
    </BrandIcon>
  )
}

export function TwitchIcon(props: BrandIconProps) {
  return (
    <BrandIcon {...props}>
      <path d="M6 2 3 6v13h5v3l3-3h4l6-6V2Zm13 10-3 3h-4l-3 3v-3H6V4h13ZM10.5 7v5h2V7Zm5 0v5h2V7Z" />
    </BrandIcon>
  )
}

export function InstagramIcon(props: BrandIconProps) {
  return (
    <BrandIcon {...props}>
      <path d="M8 2h8a6 6 0 0 1 6 6v8a6 6 0 0 1-6 6H8a6 6 0 0 1-6-6V8a6 6 0 0 1 6-6Zm0 2a4 4 0 0 0-4 4v8a4 4 0 0 0 4 4h8a4 4 0 0 0 4-4V8a4 4 0 0 0-4-4Zm4 3a5 5 0 1 1 0 10 5 5 0 0 1 0-10Zm0 2a3 3 0 1 0 0 6 3 3 0 0 0 0-6Zm5.3-3.5a1.2 1.2 0 1 1 0 2.4 1.2 1.2 0 0 1 0-2.4Z" />
    </BrandIcon>
  )
}

export function TikTokIcon(props: BrandIconProps) {
  return (
    <BrandIcon {...props}>
      <path d="M12.5 2H16c.3 2.6 2 4.3 4.5 4.5V10c-1.7 0-3.2-.5-4.5-1.4v6.9a6.5 6.5 0 1 1-7.5-6.4v3.6a3 3 0 1 0 4 2.8Z" />
    </BrandIcon>
  )
}
