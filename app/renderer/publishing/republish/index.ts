export { RepublishProvider } from './republish-provider.tsx'
