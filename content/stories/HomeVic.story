== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Vic: [e=smug]Good evening. The view from here is worth four crowns. Enjoy it. @VicG
== LongTimeNoSee
Vic: [e=smile]In your absence, my fifth rose in value. I don't blame you. @VicL
== Settled
Vic: [e=neutral]Item: one window. Item: one good chair. You are standing on an item. @VicS
== Tap1
Vic: [e=smug]My fifth? From the second fish to the chip in the rim. @Vic1
== Tap2
Vic: [e=worried]Holm has been watering with my fifth again. I have a bill. It is itemised. @Vic2
== Tap3
Vic: [e=neutral]I don't sell. I allow people to buy. @Vic3
== TapFriend
Vic: [e=shy]Sit on my fifth, if you like. No charge. ...Don't tell the others. @VicF
== Wait1
Vic: [e=closed]Time is money. This has been about nine pence. @VicW
== Late
Vic: [e=smug]Candlelight is one penny an hour. You look like three. @VicN
== Winter
Vic: [e=neutral]Snow doubles a roof's price. Halves the guests. @VicI
== Birthday
Vic: [e=smile]It was free. Don't look at me like that. It was hard to find. @VicB
== Inbox
Vic: [e=smug]You have letters. The stamps alone are worth a crown. @VicM
