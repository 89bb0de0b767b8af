== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Jsn: [e=neutral]Hm. Hold these. Both hands. @JsnG
== LongTimeNoSee
Jsn: [e=smile]Dived where your boat was. Just to see. Found a teaspoon. @JsnL
== Settled
Jsn: [e=neutral]Dry in here. Things stay where you put them. Odd. @JsnS
== Tap1
Jsn: [e=worried]Crown. Crown. Boot. Right boot. Crown. @Jsn1
== Tap2
Jsn: [e=neutral]Water's cold. Below that it's warmer. Don't ask me. @Jsn2
== Tap3
Jsn: [e=neutral]Somebody lost it. Somebody wants it back. That's all I need. @Jsn3
== TapFriend
Jsn: [e=shy]You can keep the bell. I only give people things to hold. @JsnF
== Wait1
Jsn: [e=closed]Shirt's dry. Pockets take longer. @JsnW
== Late
Jsn: [e=neutral]Tide's out. Found a fork. Hold it. @JsnN
== Winter
Jsn: [e=worried]Water's four degrees. Went in anyway. Left shoe. No. @JsnI
== Birthday
Jsn: [e=smile]This is yours. Never was anybody's. I checked. @JsnB
== Inbox
Jsn: [e=neutral]Letters for you. Dry ones. No shoe in them. I felt. @JsnM
