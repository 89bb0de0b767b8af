== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Wol: [e=smile]Good evening. My ears said so already. @WolG
== LongTimeNoSee
Wol: [e=smile]Twenty-eight nights pass quickly. Yours did not. @WolL
== Settled
Wol: [e=neutral]A fine carpet. I shall walk round it twice first. @WolS
== Tap1
Wol: [e=smug]Tonight I am merely friendly. Mark the nineteenth. @Wol1
== Tap2
Wol: [e=surprised]Somebody opened a ham. Two houses away. I say nothing. @Wol2
== Tap3
Wol: [e=closed]I don't howl. I comment. @Wol3
== TapFriend
Wol: [e=shy]On the polite night, I save the first bow for you. @WolF
== Wait1
Wol: [e=neutral]I can wait. I once waited for a door all evening. I'd forgotten it opens inwards. @WolW
== Late
Wol: [e=smug]The moon is out. I am polite. My ears are not. @WolN
== Winter
Wol: [e=smile]I don't need a coat. I carry one, for conversation. @WolI
== Birthday
Wol: [e=laugh]I shall howl for you. Once. Tastefully. @WolB
== Inbox
Wol: [e=closed]You have letters. Whoever brought them keeps a cat. @WolM
