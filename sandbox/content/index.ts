export { contentRoutes } from './content.routes'
export { pictures } from './pictures'
export { scripMaster } from './scrip-master'
