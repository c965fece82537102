import { LoadOnClick } from "../load-on-click";
import { WebLink } from "../web-link";
import styles from "./markup.module.css";

/** The services whose players may stand in a text. */
const services = [
  {
    link: /^https?:\/\/(?:www\.)?youtube\.com\/watch\?(?:.*&)?v=([\w-]+)/,
    title: "YouTube video player",
    frame: /^(?:https?:)?\/\/(?:www\.)?youtube(?:-nocookie)?\.com\/embed\/([\w-]+)/,
    player: (id: string) => `https://www.youtube.com/embed/${id}`,
    page: (id: string) => `https://www.youtube.com/watch?v=${id}`,
  },
  {
    link: /^https?:\/\/(?:www\.)?bilibili\.com\/video\/BV([\dA-Za-z]+)/,
    title: "Bilibili video player",
    frame: /^(?:https?:)?\/\/player\.bilibili\.com\/player\.html\?(?:.*&)?bvid=BV([\dA-Za-z]+)/,
    player: (id: string) => `https://player.bilibili.com/player.html?bvid=BV${id}`,
    page: (id: string) => `https://www.bilibili.com/video/BV${id}`,
  },
];

/** The players refuse to work in pages that aren't from the web. */
const canPlay = () => /^https?:$/.test(location.protocol);

/** A player that the text brings itself. Of any other frame nothing remains. */
export function embeddedVideo(frame: HTMLElement) {
  for (const { frame: pattern, title, player, page } of services) {
    const [, id] = pattern.exec(frame.getAttribute("src") ?? "") ?? [];
    if (!id) continue;
    if (canPlay()) return <VideoPlayer title={title} address={player(id)} />;
    return <WebLink url={page(id)}>{frame.getAttribute("title") || page(id)}</WebLink>;
  }
  return null;
}

/** A picture that leads to a video stands for it: the player takes its place. Any other link has none. */
export function linkedVideo(link: HTMLElement) {
  if (link.firstChild?.nodeName !== "IMG" || !canPlay()) return undefined;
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
