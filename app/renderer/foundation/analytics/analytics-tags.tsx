/*
 * Renders nothing; it starts page view tracking, loads product analytics and injects the scripts
 * that the settings ask for. Small builders describe the scripts as plain data, and a single
 * function puts them into the document, with the element id as the guard against duplicates.
 * Several scripts install a queue first, so that calls made before the service's own code arrives
 * are kept.
 */
import { useEffect } from 'react'

import { readBuildEnv } from '../configuration/index.ts'
import { useAnalyticsIdentity } from './analytics-identity.ts'
import type { AnalyticsSettings } from './analytics-settings.ts'
import { type PageViewProperties, usePageViewTracking } from './page-views.ts'
import { loadProductAnalytics } from './product-analytics.ts'

export type AnalyticsTagsProps = {
  config: AnalyticsSettings
  disabled?: boolean
  pageViewProperties?: PageViewProperties
}

/**
 * `id` decides whether the script is already in the page, so it must be unique among the tags.
 * `source` is for an external file, `text` for inline code.
 */
type ScriptTag = {
  id: string
  source?: string
  text?: string
  attributes?: Readonly<Record<string, string>>
}

export function AnalyticsTags({
  config,
  disabled = false,
  pageViewProperties,
}: AnalyticsTagsProps) {
  // While nobody is signed in there is no identity, and the visitor counts as external.
  const isInternal = useAnalyticsIdentity()?.isInternal ?? false
  usePageViewTracking(!disabled, pageViewProperties)

  // Runs again when the settings or the internal flag change. That is harmless for scripts already
  // in the document, because their ids are found and they are skipped. There is no cleanup:
  // injected scripts stay after an unmount.
  useEffect(() => {
    if (disabled) return
    // The promise can be left alone, since the loader catches its own failures and returns early
    // for an empty token or a second start.
    void loadProductAnalytics(config.productAnalyticsToken)
    for (const tag of analyticsTagsOf(config, isInternal)) injectScriptOnce(tag)
  }, [config, disabled, isInternal])
  return null
}

/** The outside scripts that these settings ask for, in the order of their loading. */
function analyticsTagsOf(config: AnalyticsSettings, isInternal: boolean): ScriptTag[] {
  return [
    ...(config.cookieBannerEnabled && config.consentGroupId ? [consentBanner(config)] : []),
    ...(config.googleAnalyticsId ? siteTag(config) : []),
    ...(config.googleTagManagerId ? [tagManager(config.googleTagManagerId)] : []),
    ...(config.sessionAnalyticsToken && !isInternal
      ? [sessionAnalytics(config.sessionAnalyticsToken)]
      : []),
    ...(config.affiliateAccountId ? affiliateTracking(config.affiliateAccountId) : []),
  ]
}

function injectScriptOnce({ id, source, text, attributes = {} }: ScriptTag): void {
  if (document.getElementById(id)) return
  const script = document.createElement('script')
  script.id = id
  script.async = true
  for (const [name, value] of Object.entries(attributes)) script.setAttribute(name, value)
  if (source) script.src = source
  if (text) script.text = text
  // Insertion is what starts a script, so id, attributes and content have to be set before it.
  // Inline text runs right here, while a file with a source is fetched in the background.
  document.head.append(script)
}

function consentBanner({ consentGroupId }: AnalyticsSettings): ScriptTag {
  return {
    id: 'Cookiebot',
    source: readBuildEnv('VITE_CONSENT_SCRIPT_URL'),
    attributes: { 'data-cbid': consentGroupId, 'data-blockingmode': 'auto' },
  }
}

/**
 * The library is fetched in the background, but the inline part runs on insertion and defines
 * `gtag` and its queue, so commands wait in `dataLayer` until the library reads them. Page views
 * use the same array and may have created it already; the `||` keeps their entries.
 */
function siteTag({ googleAnalyticsId, googleAnalyticsDebug }: AnalyticsSettings): ScriptTag[] {
  const library = readBuildEnv('VITE_SITE_TAG_URL') ?? ''
  return [
    {
      id: 'google-analytics-lib',
      source: `${library}?id=${encodeURIComponent(googleAnalyticsId)}`,
    },
    {
      id: 'google-analytics',
      text: `window.dataLayer = window.dataLayer || []
function gtag() { dataLayer.push(arguments) }
gtag('js', new Date())
gtag('config', ${quoted(googleAnalyticsId)}, { debug_mode: ${googleAnalyticsDebug} })`,
    },
  ]
}

/**
 * The start entry is pushed before the loader runs, so it is already waiting in the shared
 * `dataLayer` when the container arrives.
 */
function tagManager(containerId: string): ScriptTag {
  const address = `${readBuildEnv('VITE_TAG_MANAGER_URL') ?? ''}?id=${encodeURIComponent(containerId)}`
  return {
    id: 'google-tag-manager',
    text: `window.dataLayer = window.dataLayer || []
dataLayer.push({ 'gtm.start': Date.now(), event: 'gtm.js' })
${loaderText(address)}`,
  }
}

/**
 * The queue function has to come before the loader. From then on `window.clarity` is a function,
 * which is what `sessionAnalyticsCall` checks before it hands over its waiting commands.
 */
function sessionAnalytics(token: string): ScriptTag {
  const address = `${readBuildEnv('VITE_SESSION_ANALYTICS_URL') ?? ''}/${token}`
  return { id: 'ms_clarity', text: `${queueText('clarity')}\n${loaderText(address)}` }
}

/**
 * The queue is a script of its own because the second tag loads a file and carries the account id
 * as an attribute.
 */
function affiliateTracking(accountId: string): ScriptTag[] {
  return [
    { id: 'rewardful-lib', text: queueText('rewardful') },
    {
      id: 'rewardful-data',
      source: readBuildEnv('VITE_AFFILIATE_SCRIPT_URL'),
      attributes: { 'data-rewardful': accountId },
    },
  ]
}

/** A command function that keeps its calls until the service's own takes its place. */
function queueText(name: string): string {
  // For `clarity`, an early `clarity('identify', 'sam')` ends up as one entry in `clarity.q`. A
  // function that is already there is kept, so running this late does not replace the real
  // service.
  return `window.${name} = window.${name} || function () { (${name}.q = ${name}.q || []).push(arguments) }`
}

/**
 * The wrapping function keeps `script` from becoming a global variable, since inline scripts share
 * one global scope.
 */
function loaderText(address: string): string {
  return `(function () {
  var script = document.createElement('script')
  script.async = true
  script.src = ${quoted(address)}
  document.head.appendChild(script)
})()`
}

function quoted(text: string): string {
  // JSON text is also a valid JavaScript string literal, so quotes and backslashes in the value
  // arrive escaped and cannot end the literal early.
  return JSON.stringify(text)
}
