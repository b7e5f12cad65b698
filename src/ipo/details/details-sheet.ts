export { DetailsSheet } from '@/core/widgets/details-sheet'
