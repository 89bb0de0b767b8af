== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Wil: [e=laugh]Good evening! You'll get good news! I can't say how I know! @WilG
== LongTimeNoSee
Wil: [e=smile]I had a letter for you and nobody to wink at! @WilL
== Settled
Wil: [e=laugh]Fine letter box! Wide! Trusting! @WilS
== Tap1
Wil: [e=smug]Forty grams! Violet ink! I never read them! @Wil1
== Tap2
Wil: [e=neutral]Arnold's birds carry post, too. They deliver to themselves. @Wil2
== Tap3
Wil: [e=surprised]A letter came back from 1902! Address unknown, stamp perfect! @Wil3
== TapFriend
Wil: [e=shy]On days without post I come by anyway. Nobody has noticed. @WilF
== Wait1
Wil: [e=smile]No hurry! The second post goes when I do! @WilW
== Late
Wil: [e=laugh]Night post! It's the same post! But I run on tiptoe! @WilN
== Winter
Wil: [e=worried]Cold letters weigh more! Nobody believes me! I weighed you one! @WilI
== Birthday
Wil: [e=laugh]Seventeen cards for you! I only read the outsides! Twice! @WilB
== Inbox
Wil: [e=laugh]Letters for you! I weighed them! I'm not allowed to smile! @WilM
