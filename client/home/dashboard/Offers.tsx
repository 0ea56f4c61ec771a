import type { useShopServices } from '../../shell/shop.ts';
import { type GiftBrand, GiftVouchers } from './GiftVouchers.tsx';
import { ServicesSlider } from './ServicesSlider.tsx';
import { ShopStrip, type Store } from './ShopStrip.tsx';
import type { Slide } from './slides.ts';
import { useRestOffScreen } from './useRestOffScreen.ts';

interface Props {
  brands: GiftBrand[];
  shop: ReturnType<typeof useShopServices>;
}

/** Gift cards and the shop. They stand far down and wait for answers of their own, so their file comes later. */
export default function Offers({ brands, shop }: Props) {
  const giftOn = brands.length > 0;
  useRestOffScreen(giftOn && shop.on);
  return (
    <>
      {giftOn && <GiftVouchers brands={brands} />}
      <ServicesSlider giftOn={giftOn} services={shop.services as Slide[]} />
      {shop.on && <ShopStrip brands={shop.featured as Store[]} />}
    </>
  );
}
