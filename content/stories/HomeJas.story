== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Jas: [e=smug]You find me alive. Temporarily. Good evening! @JasG
== LongTimeNoSee
Jas: [e=smile]I died twice in your absence. The second time, somebody coughed. @JasL
== Settled
Jas: [e=surprised]What a floor! One could fall here for minutes! @JasS
== Tap1
Jas: [e=closed]Farewell, cruel... No. With a step to the left. Farewell! @Jas1
== Tap2
Jas: [e=smug]The mirror bowed first. I was moved. @Jas2
== Tap3
Jas: [e=worried]Vernon always cries. He also always brings a tape measure. @Jas3
== TapFriend
Jas: [e=shy]When you watch, I forget to die. It's ruining the third act. @JasF
== Wait1
Jas: [e=neutral]This is a pause. I do it beautifully. @JasW
== Late
Jas: [e=smug]I always die at midnight. Tonight I overslept. @JasN
== Winter
Jas: [e=laugh]I fell in the snow. Beautifully. Nobody was there. @JasI
== Birthday
Jas: [e=laugh]For you, I shall live! Until supper. Then we shall see! @JasB
== Inbox
Jas: [e=smug]You have letters! If one is a good review of me, read it aloud. @JasM
