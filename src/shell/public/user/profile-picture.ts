export { keepPicture, pictureOf } from '../../session/profile-picture'
