== Start
: Preset TutorialPreset
> NAVIGATE Home
> TUT_ACTOR Wes
Wes: Your friends get ready first. There's a tower, and it pushes back. This way. #press @tp06
> CONTINUE_BY_BUTTON Characters
> NAVIGATE Training
> SORT_CHOOSEN
> SELECT_CHOOSEN
> CHECK_POSTCARD_EQUIPPED JumpIfComplete=Worn
Wes: Whoever carries a postcard is stronger. Press here and choose one. #press @tp07
> CONTINUE_BY_BUTTON PostCard
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE GenericPostCardSelectView ContinueOnTimeout=3
> WAIT_FOR_VIEWTYPE TrainingView
> WAIT 2       // for the message of new strength
> INTERACTABLE true
> VISIBLE true
-> Worn
== Worn
> SAVE EquipPostCardDone
