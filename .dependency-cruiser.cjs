// The rules of `npm run circles`. Run them through scripts/circles.mjs, which adapts the tool to our TypeScript.
module.exports = {
  forbidden: [
    // To break a circle, import the one file that is needed instead of an index, or give the shared code its own file.
    { name: 'no-circular', severity: 'error', from: {}, to: { circular: true } },
    // An import that the tool cannot follow could hide a circle.
    { name: 'resolvable', severity: 'error', from: {}, to: { couldNotResolve: true, path: '^(@/|\\.)' } },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    // `import()` runs later, so it takes no part in the order in which modules load.
    exclude: { path: 'node_modules|\\.test\\.ts$', dynamic: true },
    // Imports are read after compilation, that is, without `import type`.
    tsPreCompilationDeps: false,
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: { extensions: ['.ts', '.js'] },
  },
}
