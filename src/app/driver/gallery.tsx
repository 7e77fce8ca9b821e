export { GalleryRoute as default } from "../../screens/driver/gallery/gallery";
