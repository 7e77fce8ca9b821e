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
    "to buy, to order, to purchase, to get, to have, send, give me, get me, me, us, bring, looking for, searching for, im after, i am after, take",
    "please, pls, plz, plse, plss, pleas, kindly, urgent, urgently, immediately, asap, today, tomorrow, with delivery",
    "including delivery, delivered, sir, sirs, madam, maam, mam, bro, bhai, bhaijan, bhaiya, chahiye, chaiye, chahie, chaheye, dedo, bhejo, abgha, abi, abghi, nabi, nabgha",
    "ابغي, ابغا, ابي, ابا, ابغ, نبغي, نبغا, نبي, نبا, بغيت, بغينا, اريد, نريد, ودي, ودنا, بدي, بدنا, نود, اود",
    "عايز, عايزه, عايزين, عاوز, عاوزه, عاوزين, محتاج, محتاجه, محتاجين, احتاج, نحتاج, يلزمني, يلزمنا, لازمني, لازمنا",
    "مطلوب, المطلوب, عندي طلب, عندي طلبيه, عندي استفسار, اطلب, نطلب, اشتري, نشتري, شراء, ممكن, الطلب, الطلبيه, للطلب, للطلبيه, هذا, هذي, هذه",
    "عطني, عطنا, اعطني, اعطنا, اعطيني, اعطينا, عطيني, عطينا, عطوني, عطونا, اعطوني, اعطونا, تعطيني, تعطينا, تعطونا",
    "هات, هاتلي, هاتوا, جيب لي, جيبلي, وفر, وفروا, دبر, ارسل, ارسل لي, ارسلي لي, ارسلوا لي, ارسلي, ارسلوا, ارسلولي, ترسل, ترسلي, ترسلوا, ابعت",
    "ابعتلي, ابعث, دزلي, طرش, طرشلي, جهز, جهزوا, جهزلي, جهزولي, تجهز, تجهزون, زودونا, تزويدنا, تزويدي, تزودونا",
    "سعر, اخر سعر, افضل سعر, احسن سعر, ارخص سعر, اسعار, بسعر, باسعار, لسعر, عرض سعر, عرض اسعار, بعرض سعر, تسعيره, تسعير, بتسعيره, لتسعير, تسعر, تسعروا",
    "عندك, عندكم, عندكو, عندكن, لديك, لديكم, معكم, لو سمحت, لو سمحتم, لو سمحتوا, لو سمحتي, لو تكرمت, لو تكرمتم",
    "من فضلك, من فضلكم, اذا ممكن, اذا سمحت, بعد اذنك, رجاء, الرجاء, ضروري, مستعجل, عاجل, بسرعه, اليوم, بكره, الان",
    "الحين, تكفي, تكفون, مع التوصيل, شامل التوصيل, توصيل للموقع",
  ),
  asks: phrases(
    "how much, how much is, how much are, how much for, much is, do you have, do u have, do you sell, do u sell",
    "do you keep, do you stock, do you still have, you have, u have, have you, have you got, got any, is there, are there",
    "is, are, any, some, for, of, the, an, your, this, these, need a, want a, interested in",
    "asking about, quote, qoute, quotation, quotations, rfq, kitna, kitne, bkm, bikam, kam se3r",
    "بكم, كم السعر, السعر كم, بكام, بقديش, بقديه, قديش, قديه, اديش, اديه, قداش, بيش, شكد, شقد, كم سعر, كم اسعار, وش سعر, ايش سعر, شو سعر",
    "شلون سعر, ما سعر, ما هو سعر, كم تكلفه, كم يكلف, كم تكلف, كم يطلع, كم تطلع, كم قيمه, تكلفه, كلفه, هل, يوجد, توجد",
    "متوفر, متوفره, متوفرين, يتوفر, تتوفر, بتوفر, متاح, متاحه, موجود, موجوده, موجودين, في عندك, في عندكم, فيه عندكم",
    "تبيعون, تبيعوا, بتبيعوا, عن",
  ),
  price: phrases(
    "price, prices, pirce, pricing, rate, rates, cost, costs, charge, charges, best, last, final, lowest, total, unit",
    "in stock, on stock, any stock, available, avilable, availble, avaliable, avail, availability, still, ka, ki, kya, hai",
    "milega, mil jayega, price per piece, price per pc, price per pcs, price each, what, whats",
    "السعر, الاسعار, سعره, سعرها, سعرهم, سعركم, كم, بكم الحبه, التكلفه, الحساب, يكلف, تكلف, يطلع, تطلع, فيه",
  ),
  polite: phrases(
    "hello, hi, hey, hlo, helo, dear, dear team, dear all, hi all, hi team, hello team, hi there",
    "good morning, good afternoon, good evening, good day, how are you, hope you are well, greetings, friend, mr, my friend, hi friend, hello friend, dear friend, salam, salaam, slm, aoa",
    "assalamualaikum, asalamualaikum, assalamu, assalam, alaikum, alaykum, alikum, thanks, thank you, thankyou, thank u",
    "thx, tnx, very much, in advance, regards, best regards, kind regards, ok, okay",
    "السلام, سلام, السلام عليكم, سلام عليكم, عليكم السلام, رحمه الله, رحمت الله, بركاته, مرحبا, مرحبتين, اهلا, اهلين",
    "سهلا, هلا, هلا والله, هلا وغلا, هلو, هاي, الو, حياك الله, حياكم الله, صباح الخير, صباح النور, صباح الورد",
    "مساء الخير, مساء النور, مساء الورد, كيف حالك, كيف حالكم, كيف الحال, كيفك, كيفكم, شلونك, شلونكم, شخبارك, اخبارك",
    "ازيك, ازيكم, عامل ايه, عساك بخير, الله يعطيك العافيه, الله يعطيكم العافيه, يعطيك العافيه, يعطيكم العافيه",
    "الله يعافيك, الله يسعدك, الله يسعدكم, الله يحفظك, الله يحفظكم, الله يخليك, الله يبارك فيك, الله يوفقك",
    "تحيه طيبه, وبعد, شكرا, شكرا لك, شكرا لكم, شكرا جزيلا, مع الشكر, جزيل الشكر, مشكور, مشكورين, تسلم, تسلمون",
    "جزاك الله خير, جزاكم الله خير, جزاك الله خيرا, يا, ابو, اخوي, اخي, اختي, خوي, استاذ, مهندس, طيب",
  ),
  talk: phrases(
    "i, we, you, u, a, am, im, can you, can u, can i, can we, could, may, will, would, if, it, my, our, in, on, to, and, as, per, with, also, just",
    "let, know, tell, share, provide, provide me, supply, supply us, submit, inform, confirm, advise, arrange, check",
    "order, buy, purchase, enquiry, inquiry, brother, boss, below, following, attached, items, item, materials",
    "list, find, now, again, same, possible, full, details, do, does, be, ya",
    "لي, لنا, لك, منك, منكم, ان, لو, و, هو, هي, ما, من, مع, في, علي, افضل, احسن, ارخص, اقل, انسب, اخر, عرض",
    "اعرف, نعرف, اسال, اسالك, استفسر, استفسار, ارجو, نرجو, نامل, يرجي, التكرم, حاب, حابين, ارغب, نرغب, اخذ, ناخذ",
    "افيدونا, افيدوني, وش, ايش, شو, ايه, شلون, الحبه, القطعه, الواحد, الواحده, المتر, المواد, للمواد, الاصناف, للاصناف",
    "التاليه, التالي, كالتالي, الاتيه, الاتي, ادناه, المرفقه, المرفق, طلبيه, طلب",
  ),
  goods: phrases(
    "add on, hi bay, price tag, thank you card, thank you for, thanks for, شكرا علي, good morning towel, in line, on off, do it yourself, not available, not in stock",
    "not required, not needed, هاي باي, بطاقه سعر, بطاقه السعر, بطاقه شكرا, نص كم, غير متوفر, غير متوفره, غير موجود",
    "مو متوفر, مو موجود, مش متوفر, مش موجود, ما ابي, ما ابغي, ما نبي, ما نبغي, ما احتاج, ما نحتاج",
  ),
};
