import { useTranslation } from 'react-i18next'

import type { StockType } from './stock-search.ts'

export function StockAttribution({ type }: { type: StockType }) {
  const { t } = useTranslation('editor')
  const isGif = type === 'GIF'
  return (
    <a
      href={isGif ? 'https://giphy.com' : 'https://www.pexels.com'}
      target="_blank"
      rel="noreferrer"
      className="focus-ring flex h-4 items-center gap-1 self-end rounded-medium text-small text-on-surface-muted hover:text-on-surface"
    >
      {t(isGif ? 'assets_sidebar.powered_by_giphy' : 'assets_sidebar.powered_by_pexels')}
      {isGif && <GiphyLogo />}
    </a>
  )
}

function GiphyLogo() {
  return (
    <svg role="img" aria-label="GIPHY" viewBox="0 0 61 17" className="h-2.5">
      <path
        fill="none"
        stroke="currentColor"
        strokeWidth={3}
        d="M12.6 4.6A5.9 6 0 1 0 13.6 8.8H8M18.5 1v15M23.5 16V2.5h4a3.7 3.7 0 0 1 0 7.4h-4M35.5 1v15M35.5 8.5h8.5M44 1v15M48.5 1.2l5.2 7.8 5.2-7.8M53.7 9v7"
      />
    </svg>
  )
}
