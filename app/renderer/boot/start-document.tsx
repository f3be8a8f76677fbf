import { renderToStaticMarkup } from 'react-dom/server'

import { themeBootScript } from '../foundation/theme/index.ts'
import { HydrateFallback } from '../shell/hydrate-fallback.tsx'
import type { PageAssets } from './page-assets.ts'
import { PAGE_CONTAINER_ID } from './page-container.ts'
import { sidebarBootScript } from './sidebar-boot-script.ts'

const VIEWPORT =
  'width=device-width, initial-scale=1, maximum-scale=1, viewport-fit=cover, interactive-widget=resizes-content'

export function renderStartDocument(assets: PageAssets): string {
  return `<!DOCTYPE html>${renderToStaticMarkup(<StartDocument assets={assets} />)}\n`
}

function StartDocument({ assets }: { assets: PageAssets }) {
  return (
    <html lang="en" translate="no">
      <head>
        <meta charSet="utf-8" />
        <meta name="viewport" content={VIEWPORT} />
        <meta name="google" content="notranslate" />
        <title>Kavrix</title>
        {assets.font && (
          <link
            rel="preload"
            as="font"
            type="font/woff2"
            crossOrigin="anonymous"
            href={assets.font}
          />
        )}
        <link rel="icon" type="image/png" sizes="96x96" href="/brand/favicon-96x96.png" />
        <link rel="icon" type="image/svg+xml" href="/brand/favicon.svg" />
        <link rel="shortcut icon" href="/favicon.ico" />
        <link rel="apple-touch-icon" sizes="180x180" href="/brand/apple-touch-icon.png" />
        <link rel="manifest" href="/manifest.webmanifest" crossOrigin="use-credentials" />
        {[assets.entry, ...assets.modules].map((module) => (
          <link key={module} rel="modulepreload" crossOrigin="anonymous" href={module} />
        ))}
        <InlineScript text={themeBootScript('light')} />
        <InlineScript text={sidebarBootScript} />
        {assets.stylesheets.map((sheet) => (
          <link key={sheet} rel="stylesheet" href={sheet} />
        ))}
      </head>
      <body className="bg-background font-sans text-on-surface antialiased">
        <div id={PAGE_CONTAINER_ID}>
          <HydrateFallback />
        </div>
        <script type="module" src={assets.entry} />
      </body>
    </html>
  )
}

function InlineScript({ text }: { text: string }) {
  return <script dangerouslySetInnerHTML={{ __html: text }} />
}
