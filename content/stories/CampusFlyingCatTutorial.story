== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: Don't look up. Pudding has found a balloon. And the cash box. @tcf01
Wes: Tap the basket when it comes past. A few coins fall out each time. He thinks that is how one steers. @tcf02
> VISIBLE false
> INTERACTABLE false
> TUTORIAL_BALLOON_CAT
> INTERACTABLE true
> VISIBLE true
Wes: Pudding will be back. The landing is always near the soup. @tcf03
> SAVE FlyingCatDone
