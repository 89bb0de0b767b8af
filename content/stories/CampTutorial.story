== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: Seventeen floors up, you can see the meadow behind the island. There's a tent on it. @tca01
Wes: Whoever sleeps outside wakes up later. The campus has worked on meanwhile. #press @tca02
> CONTINUE_BY_BUTTON Camp interactable=true
> WAIT_FOR_VIEWTYPE CampusCampView ContinueOnTimeout=4
> CHECK_HAS_DONE_CAMP_TUTORIAL JumpIfComplete=Tired
Wes: A ticket is so many hours. One skip a day costs nothing, under the stones. @tca03
Wes: Three friends fit into the tent. They make it worth more. #press @tca04
> CONTINUE_BY_BUTTON Choose interactable=true
Wes: Good choice. Take a blanket for each. Dov has some. Dov has many. @tca05
> SAVE_CAMPUS CampDone
-> End
== Tired
Wes: You have been out already. Your boots are still wet. Good. @tca06
> SAVE_CAMPUS CampDone
-> End
== End
