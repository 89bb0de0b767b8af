using Nightlore.Studio;

IMaker[] makers =
[
    new PropMaker(),
    new PeopleMaker(),
    new HouseButtonMaker(),
    new CreatureMaker(),
    new PlaceMaker(),
    new IslandMaker(),
    new WarMapMaker(),
    new WarFieldMaker(),
    new RhythmCityMaker(),
    new TowerMaker(),
    new ScreenPieceMaker(),
    new PostcardMaker(),
    new IconMaker(),
    new SparkMaker(),
    new MusicMaker(),
    new VoiceMaker(),
    new StoryVoiceMaker(),
    new InvitationFilms(),
    new ComicMaker(),
    new PhonePictures(),
];

return Commands.Run(args, makers);
