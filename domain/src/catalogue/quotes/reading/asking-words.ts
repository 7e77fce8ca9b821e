/**
 * What a phrase does around an item:
 * - `wants`: asks in front of an item or behind it. A number between is a quantity.
 * - `asks`: the same, but a number behind it may be a size, as in "price for 316 sheet".
 * - `price`: the same behind an item only, since in front it may begin a name («كم بلاستيك» is a plastic sleeve).
 * - `polite`: greets or thanks on either side.
 * - `talk`: counts only beside the others. Next to the item it belongs to its name, as in "I beam" and «وصلة لي».
 * - `goods`: stays whole, since it names something or says that there is none.
 */
export type AskingRole = "wants" | "asks" | "price" | "polite" | "talk" | "goods";

const phrases = (...lists: string[]): readonly string[] => lists.flatMap((list) => list.split(", "));

/** Each phrase once, as `normalizeArabic` leaves it and without a leading «و». */
export const ASKING_PHRASES: Readonly<Record<AskingRole, readonly string[]>> = {
  wants: phrases(
    "need, needs, needed, want, wants, wanted, wanna, require, requires, required, requirement, would like, id like",
    "can i have, can we have, could i have, could we have, may i have, can i get, can we get, could i get, could we get",
    "to buy, to order, to purchase, to get, to have, to request, i will take, ill take, looking for, searching for, im after",
    "enquiry, inquiry, send, give me, get me, bring, me, us, can you supply, can u supply, can you provide, can you deliver, to supply",
    "please, pls, plz, plse, plss, pleas, kindly, urgent, urgently, immediately, asap, as soon as possible, today, tomorrow",
    "with delivery, including delivery, delivered, sir, sirs, madam, maam, mam, bro, bhai, bhaijan, bhaiya, bhai saab, sir ji",
    "chahiye, chaiye, chahie, chaheye, mujhe, dedo, bhejo, bhej do, abgha, abghi, abi, nabgha, nabi",
    "ابغي, ابغا, ابغ, ابي, ابا, نبغي, نبغا, نبي, نبا, بغيت, بغينا, اريد, نريد, ودي, ودنا, بدي, بدنا, نود, اود",
    "عايز, عايزه, عايزين, عاوز, عاوزه, عاوزين, محتاج, محتاجه, محتاجين, احتاج, نحتاج, يلزمني, يلزمنا, لازمني, لازمنا",
    "مطلوب, المطلوب, اطلب, نطلب, اشتري, نشتري, شراء, عندي طلب, عندي طلبيه, عندي استفسار, الطلب, الطلبيه, للطلب, للطلبيه",
    "هذا, هذي, هذه, ممكن, ياليت, يا ليت, عطني, عطنا, اعطني, اعطنا, اعطيني, اعطينا, عطيني, عطينا, عطوني, عطونا",
    "اعطوني, اعطونا, تعطيني, تعطينا, تعطوني, تعطونا, هات, هاتلي, هاتوا, جيب لي, جيبلي, وفر, وفروا, دبر, ارسل, ارسل لي",
    "ارسلي, ارسلي لي, ارسلوا, ارسلوا لي, ارسلولي, ترسل, ترسل لي, ترسلي, ترسلوا, ابعت, ابعتلي, ابعث, دزلي, طرش, طرشلي",
    "جهز, جهز لي, جهزوا, جهزلي, جهزولي, تجهز, تجهز لي, تجهزون, تجهزون لي, زودونا, تزويدنا, تزويدي, تزودونا",
    "سعر, اسعار, بسعر, باسعار, لسعر, اخر سعر, افضل سعر, احسن سعر, ارخص سعر, عرض سعر, عرض اسعار, بعرض سعر",
    "تسعيره, تسعير, بتسعيره, لتسعير, تسعر, تسعر لي, تسعروا, عندك, عندكم, عندكو, عندكن, لديك, لديكم, معكم",
    "لو سمحت, لو سمحتم, لو سمحتوا, لو سمحتي, لو تكرمت, لو تكرمتم, اذا تكرمت, اذا سمحت, اذا ممكن, من فضلك, من فضلكم, فضلا",
    "بعد اذنك, رجاء, الرجاء, تكفي, تكفون, ضروري, مستعجل, عاجل, بسرعه, اليوم, بكره, الان, الحين",
    "مع التوصيل, شامل التوصيل, توصيل للموقع",
  ),
  asks: phrases(
    "how much, much is, do you have, do u have, do you sell, do u sell, do you keep, do you stock, do you still have",
    "you have, u have, have you, have you got, got any, is there, are there, is, are, any, some, a, an, the, of, for",
    "your, this, these, interested in, asking about, want to know, can i know, may i know",
    "quote, qoute, quotation, quotations, rfq, kitna, kitne, kitne ka, bkm, bikam, bkam, kam se3 r, 3 ndkm, 3 ndk, 3 endkom",
    "بكم, كم السعر, السعر كم, كم سعر, كم اسعار, وش سعر, ايش سعر, شو سعر, شلون سعر, ما سعر, ما هو سعر, كم تكلفه, كم قيمه",
    "كم يكلف, كم تكلف, كم يطلع, كم تطلع, تكلفه, كلفه, بكام, بقديش, بقديه, قديش, قديه, اديش, اديه, قداش, بيش, شكد, شقد",
    "هل, يوجد, توجد, متوفر, متوفره, متوفرين, يتوفر, تتوفر, بتوفر, متاح, متاحه, موجود, موجوده, موجودين",
    "في عندك, في عندكم, فيه عندك, فيه عندكم, تبيعون, تبيعوا, بتبيعوا, عن",
  ),
  price: phrases(
    "price, prices, pirce, pricing, rate, rates, cost, costs, best price, last price, final price, lowest price",
    "best rate, last rate, price each, price per piece, price per pc, price per pcs, what, whats",
    "in stock, on stock, any stock, still available, available, avilable, availble, avaliable, avail, availability",
    "ka price, ka rate, ki price, ka rate kya, kya rate, hai, hai kya, kya hai, batao, milega, mil jayega",
    "السعر, الاسعار, سعره, سعرها, سعرهم, سعركم, كم, التكلفه, الحساب, يكلف, تكلف, يطلع, تطلع, فيه",
  ),
  polite: phrases(
    "hello, hi, hey, hlo, helo, hi there, hi team, hello team, hi all, hello all, dear, dear team, dear all, friend, my friend, greetings, how are you, hope you are well",
    "good morning, good afternoon, good evening, good day, salam, salaam, slm, aoa, assalamualaikum, asalamualaikum",
    "assalamu, assalam, alaikum, alaykum, alikum, thanks, thank you, thankyou, thank u, thx, tnx, very much, in advance",
    "regards, best regards, kind regards, awaiting your reply, waiting for your reply, ok, okay",
    "السلام, سلام, السلام عليكم, سلام عليكم, عليكم السلام, رحمه الله, رحمت الله, بركاته, مرحبا, مرحبتين, اهلا, اهلين, سهلا",
    "هلا, هلا بك, هلا والله, هلا وغلا, هلو, الو, حياك الله, حياكم الله, صباح الخير, صباح النور, صباح الورد, مساء الخير",
    "مساء النور, مساء الورد, كيف حالك, كيف حالكم, كيف الحال, كيفك, كيفكم, شلونك, شلونكم, شخبارك, اخبارك, ازيك, ازيكم",
    "عامل ايه, عساك بخير, الله يعطيك العافيه, الله يعطيكم العافيه, يعطيك العافيه, يعطيكم العافيه, الله يعافيك, الله يسعدك",
    "الله يسعدكم, الله يحفظك, الله يحفظكم, الله يخليك, الله يبارك فيك, يبارك فيك, الله يوفقك, الله يرحم والديك, بالله, بالله عليك, طويل العمر",
    "جزاك الله خير, جزاك الله خيرا, جزاكم الله خير, ما قصرت, تحيه طيبه, وبعد, شكرا, شكرا لك, شكرا لكم, شكرا جزيلا",
    "مع الشكر, جزيل الشكر, خالص الشكر, التقدير, مشكور, مشكورين, تسلم, تسلمون, يا, اخوي, اخي, اختي, خوي",
    "الاخوه الكرام, استاذ, مهندس, طيب, تمام, اوكي",
  ),
  talk: phrases(
    "i, we, you, u, am, im, it, my, our, all, team, brother, boss, can you, can u, can i, can we, could, may, will, would, if",
    "in, on, to, and, plus, as, per, with, also, just, do, does, be, let, know, tell, share, provide, provide me, supply us",
    "submit, inform, confirm, advise, arrange, check, request, order, buy, purchase, best, last, final",
    "lowest, total, following, below, attached, item, items, material, materials, list, find, now, again, same, last time",
    "still, possible, full, details, discount, ji, ka, ki, kya",
    "ابو, لي, لنا, لك, لكم, منك, منكم, ان, لو, و, هو, هي, ما, من, مع, في, هاي, افضل, احسن, ارخص, اقل, انسب, اخر, عرض, خصم",
    "اعرف, نعرف, اسال, اسالك, استفسر, استفسار, ارجو, نرجو, نامل, يرجي, التكرم, حاب, حابين, ارغب, نرغب, اخذ, ناخذ",
    "افيدونا, افيدوني, وش, ايش, شو, ايه, شلون, الحبه, القطعه, الواحد, الواحده, المتر, طلب, طلبيه",
    "المواد, للمواد, الاصناف, للاصناف, التاليه, التالي, كالتالي, الاتيه, الاتي, ادناه, المرفقه, المرفق",
  ),
  goods: phrases(
    "add on, hi bay, hi gloss, hi tech, hi vis, price tag, flow rate, thank you card, thank you sticker, thank you for, thanks for, good morning towel, in line",
    "on off, do it yourself, not available, not in stock, not required, not needed",
    "بطاقه سعر, بطاقه السعر, بطاقه شكرا, لوحه اسعار, نص كم, شكرا علي, وين طلبي, وين الطلب, منشفه صباح الخير, خوذه مهندس",
    "غير متوفر, غير متوفره, غير موجود, مو متوفر, مو موجود, مش متوفر, مش موجود",
    "ما ابي, ما ابغي, ما نبي, ما نبغي, ما احتاج, ما نحتاج",
  ),
};
