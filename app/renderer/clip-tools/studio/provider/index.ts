export { ClipsStudioProvider } from './clips-studio-provider.tsx'
