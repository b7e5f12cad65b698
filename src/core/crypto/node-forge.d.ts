// The package's types describe only its main file, which would bring the whole library into the bundle.
declare module 'node-forge/lib/cipher' {
  import { cipher } from 'node-forge'
  export default cipher
}
declare module 'node-forge/lib/md5' {
  import { md5 } from 'node-forge'
  export default md5
}
declare module 'node-forge/lib/util' {
  import { util } from 'node-forge'
  export default util
}
declare module 'node-forge/lib/des'
