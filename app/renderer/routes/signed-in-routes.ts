import type { RouteObject } from 'react-router'

import { demoShowcaseClientLoader } from './app/demo-showcase-loader.ts'
import type { RouteHandle } from './root/index.ts'
import { ROUTE_NAMESPACES } from './route-namespaces.ts'

const { ASSISTANT, COLLECTION, COMMON, CREATE, CREATE_FLOW, EDITOR, PROJECTS, RESULTS, STUDIO } =
  ROUTE_NAMESPACES

const homeHandle: RouteHandle = {
  i18n: [...ASSISTANT, 'results'],
  title: 'common:seo.home.title',
}

const settingsHandle: RouteHandle = {
  title: 'common:seo.settings.title',
  description: 'common:seo.settings.description',
}

/** Every screen of a signed-in user, in the frame that the layout above them keeps mounted. */
export const SIGNED_IN_ROUTES: RouteObject[] = [
  {
    id: 'workspace-home',
    path: 'home',
    handle: homeHandle,
    lazy: { Component: async () => (await import('../home/page/index.ts')).HomePage },
  },
  {
    id: 'routes/app/welcome',
    path: 'welcome',
    handle: { i18n: ROUTE_NAMESPACES.ONBOARDING, title: 'common:seo.welcome.title' },
    lazy: { Component: async () => (await import('../account/welcome/index.ts')).WelcomePage },
  },
  {
    id: 'routes/app/settings',
    path: 'settings',
    handle: settingsHandle,
    lazy: {
      Component: async () => (await import('../account/settings/index.ts')).SettingsIndexPage,
    },
  },
  {
    id: 'routes/app/settings.advanced',
    path: 'settings/advanced',
    handle: settingsHandle,
    lazy: {
      Component: async () => (await import('../account/settings/index.ts')).SettingsAccountPage,
    },
  },
  {
    id: 'routes/app/settings.connections',
    path: 'settings/connections',
    handle: settingsHandle,
    lazy: { Component: async () => (await import('./app/connections-route.tsx')).ConnectionsRoute },
  },
  {
    id: 'routes/app/settings.help',
    path: 'settings/help',
    handle: { title: 'common:seo.help.title', description: 'common:seo.help.description' },
    lazy: {
      Component: async () => (await import('../account/settings/index.ts')).SettingsHelpPage,
    },
  },
  {
    id: 'routes/app/calendar',
    path: 'calendar',
    handle: { i18n: ROUTE_NAMESPACES.CALENDAR, title: 'common:seo.calendar.title' },
    lazy: { Component: async () => (await import('../publishing/calendar/index.ts')).CalendarPage },
  },
  {
    id: 'routes/app/collection',
    path: 'collection/:collectionId',
    handle: {
      i18n: [
        ...RESULTS,
        ...COLLECTION,
        ...CREATE_FLOW,
        ...EDITOR,
        ...STUDIO,
        ...CREATE,
        ...ASSISTANT,
      ],
      title: 'common:seo.title',
    },
    lazy: {
      Component: async () => (await import('../collections/workspace/index.ts')).CollectionRoute,
    },
  },
  {
    id: 'routes/desktop/editor',
    path: 'editor/:id',
    handle: { i18n: ['native-editor', 'editor', 'studio', 'shared', 'common', 'projects'] },
    lazy: {
      loader: async () => (await import('./desktop/editor-loader.ts')).editorClientLoader,
      Component: async () => (await import('./desktop/editor-routes.tsx')).DesktopEditorRoute,
    },
  },
  {
    id: 'routes/assistant/index',
    path: 'assistant',
    handle: homeHandle,
    lazy: { Component: async () => (await import('../home/page/index.ts')).HomePage },
  },
  {
    id: 'routes/assistant/conversation',
    path: 'assistant/:conversationId',
    handle: { i18n: ASSISTANT, title: 'common:seo.title' },
    lazy: {
      Component: async () => (await import('../assistant/conversation/index.ts')).ConversationPage,
    },
  },
  {
    id: 'routes/assistant/results',
    path: 'assistant/:conversationId/results',
    handle: { i18n: [...ASSISTANT, ...COLLECTION, ...PROJECTS], title: 'common:seo.title' },
    lazy: {
      Component: async () =>
        (await import('../collections/conversation-results/index.ts')).ConversationResultsRoute,
    },
  },
  {
    id: 'routes/free/index',
    path: 'free',
    lazy: {
      Component: async () => (await import('./free/free-redirect-route.tsx')).FreeRedirectRoute,
    },
  },
  {
    id: 'routes/app/demo-showcase',
    path: 'showcase/:demoId',
    handle: { i18n: ASSISTANT, title: 'workspace:demos.title' },
    loader: demoShowcaseClientLoader,
    lazy: {
      Component: async () => (await import('../account/showcase/index.ts')).DemoShowcasePage,
    },
  },
  {
    id: 'routes/projects/index',
    path: 'projects',
    handle: { title: 'common:projects_page.title' },
    lazy: {
      Component: async () => (await import('../collections/projects-page/index.ts')).ProjectsPage,
    },
  },
  {
    id: 'routes/projects/project',
    path: 'projects/:projectId',
    handle: { i18n: PROJECTS, title: 'projects:seo.title' },
    lazy: {
      Component: async () => (await import('../editor/opening/project-view/index.ts')).ProjectRoute,
    },
  },
  {
    id: 'routes/projects/editor',
    path: 'projects/:projectId/editor',
    handle: { i18n: [...COMMON, ...PROJECTS, 'editor', 'studio'] },
    lazy: {
      Component: async () => (await import('./desktop/editor-routes.tsx')).ProjectEditorRoute,
    },
  },
]
