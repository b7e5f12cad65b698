export { keepPicture, pictureOf } from '../../session/saved/profile-picture'
