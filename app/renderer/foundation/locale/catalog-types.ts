/*
 * Teaches i18next's types which translation keys exist, and adds no code to the page. The types of
 * the English JSON files are gathered under their namespace names. From that map come the default
 * namespaces, the type of stored keys and the options merged into i18next. A key that disappears
 * from an English file thus becomes a type error where typed code still names it.
 */
import type { ParseKeys } from 'i18next'

import type assistant from '../../locales/en/assistant.json'
import type auth from '../../locales/en/auth.json'
import type calendar from '../../locales/en/calendar.json'
import type collectionV2 from '../../locales/en/collection_v2.json'
import type common from '../../locales/en/common.json'
import type create from '../../locales/en/create.json'
import type createFlow from '../../locales/en/create_flow.json'
import type credits from '../../locales/en/credits.json'
import type desktop from '../../locales/en/desktop.json'
import type editor from '../../locales/en/editor.json'
import type error from '../../locales/en/error.json'
import type home from '../../locales/en/home.json'
import type layout from '../../locales/en/layout.json'
import type nativeEditor from '../../locales/en/native-editor.json'
import type notFound from '../../locales/en/not_found.json'
import type onboarding from '../../locales/en/onboarding.json'
import type projects from '../../locales/en/projects.json'
import type proposal from '../../locales/en/proposal.json'
import type proposalStudio from '../../locales/en/proposal_studio.json'
import type results from '../../locales/en/results.json'
import type settings from '../../locales/en/settings.json'
import type setup from '../../locales/en/setup.json'
import type shared from '../../locales/en/shared.json'
import type studio from '../../locales/en/studio.json'
import type workspace from '../../locales/en/workspace.json'

/** English has every key, so its catalogues say which keys exist. */
export type EnglishCatalogs = {
  /**
   * A property name is the namespace as it stands before the colon in a key, so it has to match
   * the entry in CATALOG_NAMESPACES.
   */
  assistant: typeof assistant
  auth: typeof auth
  calendar: typeof calendar
  /**
   * The name follows the JSON file and not the import: a key starts with 'collection_v2:'.
   */
  collection_v2: typeof collectionV2
  common: typeof common
  create: typeof create
  create_flow: typeof createFlow
  credits: typeof credits
  desktop: typeof desktop
  editor: typeof editor
  error: typeof error
  home: typeof home
  layout: typeof layout
  'native-editor': typeof nativeEditor
  not_found: typeof notFound
  onboarding: typeof onboarding
  projects: typeof projects
  proposal: typeof proposal
  proposal_studio: typeof proposalStudio
  results: typeof results
  settings: typeof settings
  setup: typeof setup
  shared: typeof shared
  studio: typeof studio
  workspace: typeof workspace
}

/** With every namespace as a default, `useTranslation()` takes any key that names its own. */
type AllNamespaces = ['common', ...(keyof EnglishCatalogs)[]]

/** A key with its namespace, as tables of texts hold them. */
export type TranslationKey = ParseKeys<AllNamespaces>

/**
 * This merges with i18next's own interface, from which t and useTranslation take their key types
 * throughout the program.
 */
declare module 'i18next' {
  interface CustomTypeOptions {
    /**
     * This concerns types only. At run time createI18n makes 'common' the default, so a key of
     * another namespace has to carry its prefix.
     */
    defaultNS: AllNamespaces
    resources: EnglishCatalogs
  }
}
