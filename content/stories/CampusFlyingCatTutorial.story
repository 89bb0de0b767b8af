== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: Don't look up. Pudding, the cat, has found a balloon. And the cash box. @tcf01
> HIDE_TUT_ACTOR
> BRING_BALLOON_CAT
> TUT_ACTOR Wes
Wes: Press the basket until it's empty. Coins fall out each time. #press @tcf02
> TUTORIAL_BALLOON_CAT
> WAIT 1.5       // for presses that were meant for the basket
> SAVE FlyingCatDone
