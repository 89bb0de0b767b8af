== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Arn: [e=shy]Good evening. Please don't clap. @ArnG
== LongTimeNoSee
Arn: [e=smile]One of them learned your step. It sang when you came in. @ArnL
== Settled
Arn: [e=neutral]High ceiling. They're pleased. I can put my arms down. @ArnS
== Tap1
Arn: [e=neutral]Eleven. Twelve, if that's not a leaf. @Arn1
== Tap2
Arn: [e=worried]I had a hat once. They voted. @Arn2
== Tap3
Arn: [e=neutral]The owls came with homework. I do it under my breath. @Arn3
== TapFriend
Arn: [e=shy]They've started sitting on you. I'm sorry. It's a compliment. @ArnF
== Wait1
Arn: [e=closed]I'm standing still on purpose. Mostly. @ArnW
== Late
Arn: [e=closed]They're awake now. All twelve. Speak softly. @ArnN
== Winter
Arn: [e=shy]They sit closer in winter. I can't lift my arms. @ArnI
== Birthday
Arn: [e=shy]They brought you a twig. They don't bring me twigs. @ArnB
== Inbox
Arn: [e=shy]You have letters. The birds sat on them. They're still warm. @ArnM
