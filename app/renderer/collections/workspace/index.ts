export { CollectionRoute } from './collection-route.tsx'
