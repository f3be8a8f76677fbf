export { ConnectionsSettings } from './connections-settings.tsx'
export { useInstagramConnectAvailable } from './use-instagram-connect-available.ts'
