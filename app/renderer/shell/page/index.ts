export { AppPageLayout } from './app-page-layout.tsx'
export { useDocumentTitle } from './use-document-title.ts'
export { useTabTitleStatus } from './use-tab-title-status.ts'
export { WorkspaceShell } from './workspace-shell.tsx'
