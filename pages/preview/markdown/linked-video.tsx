import { LoadOnClick } from "../load-on-click";
import styles from "./markup.module.css";

/** The services whose players may stand in a text. */
const services = [
  {
    link: /^https?:\/\/(?:www\.)?youtube\.com\/watch\?(?:.*&)?v=([\w-]+)/,
    title: "YouTube video player",
    player: (id: string) => `https://www.youtube.com/embed/${id}`,
  },
  {
    link: /^https?:\/\/(?:www\.)?bilibili\.com\/video\/BV([\dA-Za-z]+)/,
    title: "Bilibili video player",
    player: (id: string) => `https://player.bilibili.com/player.html?bvid=BV${id}`,
  },
];

/** A picture that leads to a video stands for it: the player takes its place. Any other link has none. */
export function linkedVideo(link: HTMLElement) {
  if (link.firstChild?.nodeName !== "IMG" || !/^https?:$/.test(location.protocol)) return undefined;
  for (const { link: pattern, title, player } of services) {
    const [, id] = pattern.exec(link.getAttribute("href") ?? "") ?? [];
    if (id) return <VideoPlayer title={title} address={player(id)} />;
  }
  return undefined;
}

function VideoPlayer({ title, address }: { readonly title: string; readonly address: string }) {
  return (
    <LoadOnClick address={address} isPicture={false}>
      <iframe
        className={styles.video}
        src={address}
        title={title}
        sandbox="allow-scripts allow-same-origin allow-presentation allow-popups"
        allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; web-share"
        referrerPolicy="strict-origin-when-cross-origin"
        allowFullScreen
      />
    </LoadOnClick>
  );
}
